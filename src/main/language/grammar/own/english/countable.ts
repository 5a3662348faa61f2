/*
 * Supplies the lists of singular nouns that need a word such as “a”, “the” or “my” in front,
 * grouped by how they behave in a sentence. What someone can be and places that everybody knows
 * are exported by themselves as well as within the union, so a rule can treat them differently
 * from other counted nouns. The list of objects is reachable through the union alone. Nouns
 * counted just when a kind is named are kept apart and not added to it, though some of them, like
 * “job” and “story”, are in the union through the objects.
 */
import { set } from './words'

// Nouns that hardly ever stand alone in the singular: without an article or another word that says which one, something is
// missing.

/** What someone can be. */
export const ROLES = set(`
  accountant actor actress amateur applicant architect artist assistant athlete author baker bachelor barber beginner
  biologist boxer bricklayer builder businessman businesswoman butcher carpenter cashier chef chemist child civilian clerk
  coach colleague composer computer consultant customer dancer dentist designer detective developer director doctor driver
  economist editor electrician employee engineer expert farmer firefighter fisherman florist foreigner freelancer gardener
  genius geologist graduate guest gymnast hairdresser historian housewife hunter immigrant inventor journalist lawyer lecturer
  librarian lifeguard linguist manager mathematician mechanic merchant miner musician neighbour neighbor novelist nurseryman
  optician painter passenger pensioner person pharmacist philosopher photographer physicist pianist pilot pirate plumber poet
  policeman policewoman politician postman programmer psychologist pupil receptionist refugee reporter researcher sailor
  salesman scientist sculptor secretary shopkeeper singer soldier specialist spy student surgeon swimmer tailor teacher
  technician teenager tenor therapist thief tourist translator trainer tutor vegetarian veterinarian vet violinist volunteer
  waiter waitress webmaster worker writer youngster`)

/** Places one goes to or is in as the one that everybody knows. */
export const KNOWN = set(`
  airport bakery balcony bank basement bathroom beach bedroom bookshop bookstore bridge cafe café cafeteria canteen castle
  cemetery centre center cinema classroom clinic coast corridor dentist doctor dormitory elevator embassy entrance farm floor
  garage garden gym hospital hostel hotel island jungle kitchen lake laboratory library mall mountain museum neighbourhood
  neighborhood park playground pharmacy pool pub restaurant river roof sauna seaside shop sky stadium station store street
  suburb subway supermarket temple theater theatre toilet village yard zoo university`)

/** All else that is counted. */
const OBJECTS = set(`
  accident ache actor advertisement album allergy ambulance animal apartment app appointment apple armchair article backpack
  bag ball balloon bandage basket battery bear beard bee bench bicycle bike bird birthday biscuit blanket blouse boat book
  bookcase boot bottle bowl box boyfriend bracelet branch broom brush bucket bus button calculator calendar camel camera
  candle car card carpet cartoon cat caterpillar cell cellphone chair chance charger cheque child church cigarette city clock
  cloud club coat coin collection comb comedy comic computer concert conference cookie couch country cousin cow cup cupboard
  curtain cushion customer deadline degree desk diary dictionary difference disease dish document dog doll dolphin donkey door
  dragon dress dvd earring egg elephant employer envelope exam example exhibition farm feather fence festival file film flag
  flower fork fridge friend frog funeral game gift giraffe girl girlfriend glove goat grape group gun hamburger hammer hamster
  handbag handkerchief hat headache helmet hen hobby hole holiday homepage horse hostel house husband idea instrument
  interview island jacket jar job joke journey joystick jug kettle key keyboard kid kilometer kilometre kite knee knife ladder
  lady lake laptop leaf leaflet lesson letter lion list lorry machine magazine map mat match medal member message microphone
  microwave mirror mistake monkey monster mosquito motorbike motorcycle mouse moustache movie mug mushroom necklace needle
  neighbourhood nephew nest newspaper nickname niece nose notebook opportunity orange orchestra oven owl package pan pancake
  paragraph parcel parrot partner passport path pen pencil penguin pet phone photo photograph picnic picture pig pigeon pillow
  plan planet plate player pocket poem pony postcard poster pot problem program programme proposal purse puzzle pyramid quiz
  rabbit racket radio raincoat recipe recommendation refrigerator ring river road robot rocket roof rucksack rug sandwich
  sausage scarf scheme scholarship scooter sculpture seat sentence shark sheet shelf ship shirt shoe shop shoulder sink sister
  skirt smartphone snail snake sofa spoon spreadsheet stair stamp star statue stool storm story stove strawberry student
  subtitle suitcase sweater swimsuit switch table tablet tail taxi teapot teddy telephone telescope television tent test
  textbook ticket tie tiger toilet tooth toothbrush topic tour towel tower town toy tractor train trip tree truck tshirt
  turtle umbrella uniform university vacancy van vase vegetable vehicle video village visitor volcano wallet wardrobe watch
  webcam website wedding wheel wife window workshop yard zebra exhibition tournament championship team academy solution source
  companion tunnel cottage chapter hero symptom household bomb cabin candidate reader fee son finger hill dollar symbol
  certificate item tool method system role topic barrier flaw dilemma meal mayor tip sample clue overview penny nightmare
  monument skyscraper questionnaire essay diploma licence scholarship mentor vaccine robot gadget device charger headset lamp
  forest factory desert couple project task lesson prize relative potato tomato onion cucumber carrot banana torch quiz lift
  department uncle aunt owner stranger experiment servant oven net fan`)

/** What is counted only where it is said of what kind: "a bad influence". */
export const OF_A_KIND = set(`
  influence impact effect way view atmosphere environment attitude future opportunity chance possibility choice memory
  impression reputation reaction mood climate trend tendency advantage disadvantage job place time day week life difference
  result childhood man woman evening morning afternoon night weekend holiday summer trip story`)

/**
 * The lists overlap: “doctor” is both a role and a place one goes to, and “actor” is both a role
 * and among the objects. The set keeps one of each, so a word may be added to a list without
 * looking through the others. Entries are lower-case singulars, so “book” is found and “books” is
 * not; whoever asks must pass the lower-case form. The union is made once, when the module loads,
 * and has to stay below the three lists it spreads. Its type is read-only, so that importers don't
 * add words to what they share.
 */
export const COUNTABLE: ReadonlySet<string> = new Set([...ROLES, ...KNOWN, ...OBJECTS])
