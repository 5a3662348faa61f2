// What the program does for add-ons with the author's work and with their own data. Each file answers its acts itself.
import './listing'
import './mentions'
import './netacts'
import './notes'
