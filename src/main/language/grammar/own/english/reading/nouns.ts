/*
 * Holds sets of English nouns that are filled once when the module loads and then only looked
 * words up in. The sets overlap on purpose of meaning, not by kind: "chicken" and "experience" are
 * both in the wide list of counted nouns and among those that cannot be counted, so being in one
 * set does not rule out another. Most entries are single small-letter forms, which a caller has to
 * match. The phrases are reached in two steps, first by preposition and then by noun, and a
 * preposition without an entry gives undefined.
 */
import { set } from './words'

// Nouns by what may be said of them. They differ in how sure they are: a rule that speaks often takes a strict list.

/** Who can do something. */
export const SOMEONE = set(`
  man woman boy girl child mother father brother sister uncle aunt grandmother grandfather teacher doctor captain king queen
  soldier farmer baker friend neighbor neighbour husband wife son daughter driver waiter nurse dog cat horse wolf fox prince
  princess lady gentleman student policeman sailor priest writer painter cook maid servant stranger boss guard thief hunter
  fisherman shopkeeper cousin nephew niece baby mum mom dad grandma grandpa lawyer judge officer pilot singer actor actress
  poet knight witch wizard giant dragon lion bear monkey elephant rabbit mouse professor`)
/** Things and people that are counted, so that one of them takes an article. */
export const COUNTED = set(`
  car house dog cat book chair table window door key phone computer bag coat hat shirt dress jacket boy girl woman child
  friend brother sister baby teacher student doctor nurse lawyer engineer driver singer actor writer farmer soldier apple
  orange egg banana tree flower garden room kitchen bathroom bedroom village street road river lake mountain hill island beach
  boat ship plane bike bicycle horse bird cow pig letter story song film movie picture photo camera guitar ball pen pencil
  knife fork spoon plate cup bottle box lamp clock ring umbrella wallet purse ticket map gun sword shop restaurant hotel
  cinema museum supermarket airport station factory bridge castle tower roof wall floor garage sofa desk shelf mirror pillow
  blanket towel brush comb scarf sweater skirt suit tie belt pocket button basket bucket ladder hammer candle newspaper
  magazine dictionary notebook envelope stamp postcard present party wedding job problem question mistake idea dream plan
  accident headache neighbor neighbour cousin uncle aunt grandmother grandfather boyfriend girlfriend husband wife daughter
  son tail leg arm nose mouth finger neck shoulder knee boss secretary waiter cook dentist student apartment flat laptop radio
  fridge toy doll kite`)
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
/**
 * The three lists joined into one, copied at load, so they must be declared above this line. A
 * word that stands in several of them counts once, as "dentist" does among the roles and the known
 * places. A word added to the roles or the known places becomes countable here as well, which can
 * change what is said about it elsewhere. The shorter list of counted things is not part of the
 * union: "leg" is in that one but not in this.
 */
export const COUNTABLE: ReadonlySet<string> = new Set([...ROLES, ...KNOWN, ...OBJECTS])
/** What is counted only where it is said of what kind: "a bad influence". */
export const OF_A_KIND = set(`
  influence impact effect way view atmosphere environment attitude future opportunity chance possibility choice memory
  impression reputation reaction mood climate trend tendency advantage disadvantage job place time day week life difference
  result childhood man woman evening morning afternoon night weekend holiday summer trip story`)
/** More that is counted and takes an article, but stands without one now and then in good English. */
export const WIDE = set(`
  ability accommodation accomplishment account acquaintance adult advantage adventure adventurer adviser affair age agency
  airline airplane alarm alternative ambition ancestor angle ankle announcement answer antenna appliance application
  apprenticeship apron area argument aristocrat army arrangement assignment association astronaut attempt attitude audience
  autumn award baby babysitter background badge ballet ban band banker bar barbecue barrister bath battle bed belief bell
  benefit beverage biker bill billboard biography bite blackboard blackout blizzard block blog blogger board body boiler bone
  bonus border boss boulder bouquet bowel boy brain brand break brick bridesmaid broadcast brochure brother budget building
  bulb bullet bunch burger business butterfly buyer cactus cake call campaign camper campsite campus cancellation capital
  caravan career carriage carrier carton case catastrophe category cause celebrity ceremony chain chainsaw challenge champion
  channel character charity chat cheerleader cheeseburger chessboard chicken chimney chimpanzee choice choir cigar circle
  circus citizen civilization class classmate client cliff climate coconut code college collision color colour column comedian
  comet command comment commitment community company compartment competition complaint component concept conclusion condition
  confirmation connection consequence consultation consumer contact container contest continent contract contractor
  contribution convention conversation cook cooker copy corner corporation countryside coupon course coworker crater creation
  creature crime crisis critic crocodile croissant crossroad crosswalk crossword crowd crystal curriculum custom cycle cyclist
  dad dagger damage database date daughter day deal dean decade decision deck decoration deficiency deficit definition delay
  delivery demand demonstration description destination detail dialect dialogue diamond diet difficulty diner dinner dinosaur
  diplomat direction disability disadvantage disagreement disaster discount discovery discussion dishwasher display
  dissertation distance district diver donation donor doorway doughnut drawer dream drink drop drought drug duty ear
  earthquake economy edge edition effect effort election element email emergency emotion encyclopedia end enemy engine
  entrepreneur environment episode equation error euro evaluation event examination exchange excursion excuse exercise exit
  expectation expedition experience explanation explosion expression eye eyebrow face fact factor failure fair fairy fairytale
  family fare father fault favor favour feature feeling field fight figure fine fingernail fire fireman fireplace firm fist
  flame flashback flat flatmate flight fool football footballer footprint forecast form formality fortnight foundation
  fountain fox freezer frequency furnace future galaxy gallery gamer gangster gap gate generator genre gentleman gesture ghost
  glacier glass goal golfer gorilla government grade grandchild grandson graph ground guarantee guard guess guide habit
  hairdryer hairstyle half hall hallway harbour harvest head headmaster headteacher heart heartbeat heater height helicopter
  helper herb heroine highway hike hit hometown honeymoon hook hope horizon horoscope host hour housemate human hunt hurricane
  hut iguana illness image impact impression improvement incident income increase industry infection influence influencer
  ingredient injection injury inscription insect installation institute institution instruction instructor interest internet
  internship intersection introduction invention investigator investment investor invitation issue jeep jewel judge kangaroo
  kebab kick kidney king kiss label lamb landlord landmark landscape landslide lane language lantern laser lawn lawsuit layer
  layout leader league lecture leg legend lens level liar license lid lie lifestyle lighthouse limit limousine line link
  liquid litre lizard loan location lock logo lollipop look loss lot lotion lottery loudspeaker lover magician mammal man
  mango manufacturer manuscript mark marker market mask master matter mattress meadow measure measurement meeting melody melon
  menu messenger meteor meter metre middle migraine mile milestone milkshake mill mind minister minority minute missile
  mixture mobile mode model moment monastery monk monologue month mood moon morning mosque mother motorcyclist motorway mouth
  movement muffin murder muscle musical mystery name napkin nation neck need negotiation network newcomer newsletter night
  nightclub noise note notice novel novice number nurse object observer obstacle occurrence ocean offence offer office officer
  opera operation opinion option orchid order organisation organization origin outburst outcome outfit packet page pain
  painting pair palace pamphlet panda panel panther paper parade part partnership party password past pastry patient pattern
  pause pavement payment peacock peak pear penalty penfriend peninsula penpal percentage performance period personality
  perspective pest phase phrase physician piano piece pilgrim pill pineapple pistol pizza place plane plant plantation plastic
  platform playlist pleasure plot podcast point policy pollutant poodle population port portrait position possibility pound
  powerbank pram prayer precaution predator present presentation president press price prince princess principle printer
  prison procedure process producer product profession professor profile profit progress projector promise prosecutor protest
  proverb provider province psychiatrist public pumpkin punishment puppet purpose qualification quality quantity quarrel
  quarter queen queue quotation race radiator rainbow rate reaction reason receipt receiver record rector redhead refund
  region relation relationship religion reminder rental repair replacement replica reply report reptile request requirement
  rescue reservation reservoir resident resource response result review reward rhythm rider right risk robbery rooftop room
  roommate rooster root rope roundabout route routine row rubber rule salad salary sale satellite saucepan scandal scanner
  scene schedule scholar school scorpion screen screenshot sea seagull season secret section sector seller semester seminar
  sensor series session shadow shape shift shore shortage shot show shower sidewalk sight sign signal signature simulation
  sitcom situation size skateboard skeleton sketch skill skull sledge sleeve slice slipper slogan smartwatch smell smile
  smoothie snowball snowflake snowman society song songwriter soul sound soup souvenir space sparrow speaker spectacle
  spectator speech speed spine sportsman spot spring square squirrel staff stage stall standard start state statement step
  stewardess stomach stone stop strategy stream streamer stress stretcher strike string stroller struggle studio style subject
  subscription substance substitute success suggestion summary summer sun sunrise sunset superhero supporter surface surfer
  surname surprise survey survivor sweet sword syllabus tablecloth talent talk target taste tax taxpayer tear technique
  technology temperature tendency term territory text theme theory thermometer thermos thesis thing thorn thought threat
  thunderstorm timer timetable title toast toaster tomb ton tongue toothpick top tornado tortoise track tradition traffic
  trainee training tram trampoline transaction translation trap tray treatment trend trick trimester trolley trouser trunk
  tsunami tulip tutorial tv twin type typewriter typhoon unicorn unit update user vacuum valley vampire variation variety
  venue verb version vessel victim victory view villa vineyard violin virus visa vision visit vitamin vlogger voice volume
  vote voucher wage waist walk wall walnut war warehouse warning warrior wasp waterfall watermelon wave way weapon weather
  wedding week weekend welcome whale wheelchair while whiteboard wig winner winter wish witness wolf woman wood word worksheet
  world worry wound wrist year youtuber zombie zone`)
/** Of these there is one, or one that everybody means. */
export const SOLE = set(`
  traffic seaside phone zoo airport army bank beach beginning bottom bus capital centre center cinema city climate coast
  countryside director doctor earth economy edge end environment floor forest front future garden government ground harbour
  internet kitchen library market middle moon morning mountain office past police population president principal public radio
  reception river roof sea sky station street subway summer sun supermarket surface teacher team theatre theater top town
  train underground university village waiter weather weekend world evening afternoon night`)
/** By preposition, what stands behind it without an article. */
export const PHRASES: Record<string, ReadonlySet<string>> = {
  in: set(`
    night dialect contact touch traffic home retirement poverty reality freedom silence shop bed addition advance case charge
    church class common conclusion control danger detail effect end fact favour favor form front general hospital love mind
    need office order part peace person place power practice prison private public question reply response return school
    search season secret shape sight spring stock summer autumn winter theory time town trouble turn university life shock
    pain nature space stage college business society line half spite total year january`),
  at: set(`
    home school work night first last least lunch dinner breakfast church university college sea present risk war noon
    midnight sunset sunrise hand heart length peace rest stake ease table room age christmas`),
  on: set(`
    board business call duty earth fire foot holiday page paper purpose sale stage strike target time top tour track tv
    television vacation video display course average campus line point record request schedule site trial guard side level`),
  to: set(`
    bed church class college court hospital prison school sea town university war work date life mind place sleep market death
    part power space heart form end order answer visit study change start rent cook talk walk call email text book train
    report experience practice`),
  for: set(`
    punishment breakfast dinner lunch example fun hire life rent sale school university work instance help business pleasure
    free health love class college church bed war tea form charity change use fear summer winter christmas`),
  from: set(`
    home school work time beginning university college memory experience bed church start birth town nature class day year
    place person house country door language side month`),
  of: set(`
    football soup cheese pasta stuff course age time work life love school class paper stress study use view fish meat wood
    stone glass plastic change experience energy noise space advice war pain interest person day car food thing place film
    book man woman music house animal problem job weather language tree flower game exercise cake bed town success art
    technology transport communication traffic society university college business sport sound light human chocolate coffee
    tea wine beer pizza chicken salad bread risk choice support progress information happiness culture education trouble`),
  after: set('school work dinner lunch breakfast class university college birth all year day war time sunset church'),
  before: set('school work dinner lunch breakfast class bed sunrise sunset christmas time morning night'),
  until: set('morning night'),
  till: set('morning night'),
  into: set('account place bed town detail life space power english'),
  with: set(`
    soup cheese snow football sauce cake love care time pleasure respect regard help interest experience fish meat chicken
    salad chocolate work school technology stress pain pride surprise success`),
  without: set(`
    work doubt fear effort stress help success pain question notice warning time money reason delay hope food sound permission`),
  about: set(`
    football basketball tennis life work school time love nature technology university music politics climate war sport food`),
  by: set('car bus train'),
  like: set('home magic crazy'),
  since: set('school college university childhood birth breakfast lunch dinner christmas easter morning'),
  than: set('life work school'),
  as: set('part soon proof'),
}
/** What cannot be counted. */
export const MASS = set(`
  information advice furniture equipment homework luggage baggage knowledge research evidence software hardware money water
  bread milk rice sugar salt butter traffic weather music rain snow sand dust grass hair air blood work news progress luck fun
  help pollution food meat fish fruit coffee tea beer wine juice oil gas electricity energy power time space experience
  violence trouble damage education health happiness sadness courage patience love hate peace war anger fear history poetry
  art scenery jewelry jewellery machinery housework rubbish garbage trash stuff mail ice wood paper glass gold silver iron
  steel plastic cotton wool cloth clothing makeup laundry leisure sleep sunshine thunder lightning electricity freedom justice
  nature noise respect support training transport violence wealth wisdom youth cash cheese chocolate chicken beef pork
  attention behavior behaviour business confidence control confusion death life light darkness heat cold land nonsense pain
  proof room school shopping smoke soap speech strength success thought truth use value vocabulary crime culture soil ink
  grain corn wheat literature mathematics physics gossip mud sweat`)
/** Nouns that may go with a verb in the plural although they are one: "a number of people were". */
export const GATHERED = set(`
  number lot majority minority couple group pair variety range series handful bunch dozen hundred thousand million rest half
  quarter third part percent plenty crowd team staff crew police family people public band audience committee government
  company class army majority none kind sort type species means cattle dice fish sheep deer offspring youth faculty press
  media data pack host score load ton flock herd gang party clergy folk trio top selection array set stack pile heap total mix
  mixture proportion percentage fraction bulk remainder abundance multitude host succession assortment plethora wealth cast
  panel generation enemy townsfolk menfolk womenfolk kinfolk livestock poultry vermin kin yeomanry management mass great world
  jury choir orchestra regiment battalion platoon congregation council parish gallery opposition cabinet chorus convoy fleet
  guard garrison tribe troupe troop squad squadron ministry department firm board faction mob household court village school
  union league nobility aristocracy gentry peasantry fauna flora bacteria protozoa algae larvae body entourage retinue cavalry
  infantry artillery navy bench elite`)
/**
 * Units of time, length, money, weight and the like, in the plural as they follow a number. The
 * singular is not found: "three miles" has a match, "one mile" has none. English often treats such
 * an amount as one thing, as in "Ten miles is a long way", although the noun is plural. "Percent"
 * looks the same for one and many, and it also stands among the nouns above that may take a plural
 * verb.
 */
export const AMOUNTS = set(`
  centuries generations ages years months weeks days hours minutes seconds miles dollars pounds euros cents feet inches meters
  metres kilometers kilometres degrees percent times leagues paces blocks doors streets rows strides floors flights storeys
  stories furlongs fathoms lengths nations kilos tons ounces yards steps sides thousands hundreds dozens moves points bucks
  credits gallons liters litres acres knots beers measures`)
