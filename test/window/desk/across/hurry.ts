import '../hurried'
import './fixture'
