import '../hurried'
import './window'
