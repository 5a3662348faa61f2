// The settings window's page as it is, over the stand-in for the main process.
import './standin'
import '../../../src/window/settings/main'
