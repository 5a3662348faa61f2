import { set } from './words'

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
  before: set('school work dinner lunch breakfast class bed sunrise sunset christmas time'),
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
  since: set('school college university childhood birth breakfast lunch dinner christmas easter'),
  than: set('life work school'),
  as: set('part soon proof'),
}
