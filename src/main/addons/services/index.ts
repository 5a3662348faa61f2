// What the program does for add-ons with the author's work and with their own data. Each file answers its acts itself.
import './changes'
import './editing'
import './listing'
import './mentions'
import './netacts'
import './notes'
import './reading'
import './suggesting'
