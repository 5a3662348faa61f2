/*
 * Starts the strip layer over the standin bridge, on its own body class.
 */
import './standin'
import '../../../src/window/strip/main'

document.body.className = 'striplayer'
