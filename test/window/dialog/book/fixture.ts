// The dialog's page as it is, over a bridge that stands in for the main process.
import './standin'
import '../../../../src/window/dialog/main'
