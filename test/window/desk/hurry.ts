import './hurried'
import './window'
