// Teaches which of two words that are taken for one another fits a place. Every good text is an example: what stands in it
// is right, and what is known of the place is learnt from it as written and with the other word there.
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads'
import { fromProgram } from '../../program.mjs'
import { between, examples, learnt, written } from './learning.mjs'

const { chance, context, leaningOf, membersOf, stands } = await fromProgram('main/language/alike.ts')
const { model } = await fromProgram('main/language/maxent.ts')
const { postagger, tagdict } = await fromProgram('main/language/postagger.ts')

// Words that sound alike, that one letter parts, or that neighbours on the keyboard do; "_" parts the tokens of one word.
const PAIRS = `
  a/at aboard/abroad about/above accept/except ache/each across/cross ad/add advice/advise affect/effect affects/effects
  again/against age/ago aisle/isle alive/live allowed/aloud alone/along altar/alter an/and an/any and/end and/hand
  angel/angle angry/hungry any/many are/or are/our around/round as/at as/has as/us assure/ensure at/it back/bag back/bank
  bare/bear bath/bathe be/me beach/beech bean/been bed/but been/being begging/beginning belief/believe berry/bury
  better/letter bit/bite bit/but blew/blue blood/flood board/bored book/took born/borne boy/by brake/break bread/breed
  breast/breath breath/breathe breathes/breaths bride/bright bus/busy but/put buy/by by/bye by/my calm/clam came/game
  car/card caught/court cell/sell cent/sent cereal/serial chain/chair chance/change chicken/kitchen clean/clear
  cloth/clothes clothes/cloths cloud/could cloud/loud coarse/course coast/cost coat/cost cold/could complement/compliment
  council/counsel country/county creak/creek crow/crowd dairy/diary dawn/down dear/deer desert/dessert die/dye died/dyed
  dine/dinner diner/dinner do/due does/dose down/gown drama/dream ear/year ears/years emigrate/immigrate ensure/insure
  even/event even/ever ever/every every/very expand/expend fair/fare farther/father feel/fell feel/fill fell/felt felt/left
  fiend/friend finger/ginger fir/for firm/form first/fist flea/flee flew/flu floor/flow flour/flower food/foot fool/full
  for/fore for/form for/four for/from for/or form/from formally/formerly fried/friend gave/grave glass/grass grate/great
  groan/grown guess/guest gust/just had/hand hair/hare hall/haul hand/hard has/have hat/that haunt/hunt he/her he/hey he/she
  he/the head/heard heal/heel hear/heard hear/heart hear/here hear/near heart/heat heart/hurt held/help her/here
  heroin/heroine higher/hire him/his him/hit his/is his/this historic/historical hoarse/horse hold/hole hole/whole home/hope
  hop/hope hoped/hopped hopes/hops hoping/hopping horse/house hour/our hours/house how/who hug/huge i/in i/is idle/idol
  if/is if/it if/of in/is in/it is/it is/us it_'s/its just/jut just/must kind/king knew/new knight/night knot/know knot/not
  know/known know/knows know/no know/now lake/like lamb/lamp last/least last/lest last/lost late/lately later/latter
  later/letter lay/lie lead/leaf lead/led leave/live left/lift let_'s/lets life/live light/right lightening/lightning
  like/line liked/looked lips/lisp live/lives loan/lone lock/look locked/looked look/took loose/lose looses/loses
  loosing/losing lose/lost loss/lost made/maid mail/male main/mane man/men man/name many/may may/my may/way meat/meet
  might/night might/right missed/mist month/mouth moral/morale most/must much/must muscle/mussel naval/navel new/now no/not
  no/on noise/nose none/nun not/now now/own of/off of/on on/one on/or on/own once/one one/won or/our other/over our/out
  pair/pear part/party part/past passed/past past/paste patience/patients pay/play peace/piece peak/peek personal/personnel
  plain/plane plan/plane plan/plant pool/pull poor/pour pot/put pray/prey price/prize principal/principle proof/prove
  proof/roof quiet/quit quiet/quite quit/quite rain/ran rain/reign rap/wrap reach/teach read/ready read/red right/write
  ring/wring road/rode roam/room role/roll role/rolled root/route rote/wrote sad/said safe/save sail/sale same/some saw/was
  scared/scarred scene/seen scent/sent sea/see seam/seem seams/seems sear/seer sew/so she/shoe shear/sheer sheep/sleep
  sheep/street sheet/street ship/shop shirt/short shock/shook shot/shut shoulder/soldier sight/site sign/sing sleep/slip
  small/smell smell/smile snack/snake soap/soup sole/soul son/soon son/sun sort/sought spot/stop stable/table stairs/stares
  stairs/stars stake/steak star/start stared/started started/stated stationary/stationery steal/steel steam/stream step/stop
  stepped/stopped stood/stool store/story strange/stranger stream/team striped/stripped sweat/sweet sword/word tail/tale
  tails/tales take/talk tank/thank taught/thought tear/tears ten/then than/that than/then thank/think the/them the/then
  the/there the/they their/there their/they their/they_'re them/then there/they_'re these/this thin/think thing/think
  things/thinks thorough/through though/thought though/through though/tough thought/through thread/threat threat/throat
  three/tree threw/through throne/thrown tide/tied tied/tired tired/tried to/too to/tow to/two too/two took/tool touch/tough
  trail/trial trough/trout us/use use/used vain/vein vary/very vice/voice wail/wall waist/wait waist/waste wait/want
  wait/weight wake/walk wander/wonder wandered/wondered wandering/wondering want/went want/what want/wont war/wore
  ware/where warm/worm way/weigh way/why we/were we_'re/were we_'re/where weak/week wear/were wear/where weather/whether
  well/will went/when were/where which/witch which/with while/whole while/wile white/with who_'s/whose widow/window win/wine
  wind/wine window/windows wish/with wit/with woman/women wood/would word/work word/world worse/worst yo/you you/young
  you/your you_'re/your
`.trim().split(/\s+/).map(pair => pair.split('/').map(word => word.replace('_', ' ')))

/** In these ways ("a>b": an "a" that should be a "b") words are taken for one another every day; "/" stands for both ways. */
const EVERYDAY = waysOf(`
  a/at accept/except advice/advise affect/effect an/and are/or are/our as/has blew/blue board/bored brake/break
  breath/breathe buy/by cold/could dairy/diary dear/deer desert/dessert ever/every every/very feel/fill fell/felt first/fist
  flour/flower for/four for/or form/from grate/great he/her he/the hear/here her/here his/is hole/whole hoping/hopping i/in
  if/it in/is in/it it_'s/its knew/new knight/night know/no later/letter lead/led let_'s/lets loose/lose loss/lost made/maid
  meat/meet much/must no/not no/on not/now on/one one/won other/over our/out passed/past peace/piece plain/plane quiet/quite
  read/red road/rode role/roll sail/sale same/some scared/scarred scene/seen scent/sent sea/see sleep/slip small/smell
  smell/smile sole/soul son/sun stairs/stares stared/started steal/steel tail/tale than/that than/then the/them the/then
  the/they their/there their/they_'re them/then these/this thing/think things/thinks thorough/through though/thought
  though/through thought/through threw/through throne/thrown tide/tied tied/tired tired/tried to/too to/two too/two
  vain/vein waist/waste wait/weight wander/wonder wandered/wondered wandering/wondering want/went way/weigh we_'re/were
  we_'re/where wear/where weather/whether well/will were/where who_'s/whose wit/with wood/would worse/worst you/your any>an
  beach>beech berry>bury breaths>breathes by>my dose>does feel>fell fir>for flu>flew fore>for form>for fried>friend
  hall>haul hey>he him>his i>is idol>idle just>must jut>just know>known know>now life>live liked>looked look>lock
  loosing>losing main>mane many>may most>must my>may now>own of>if of>off of>on pair>pear price>prize quit>quiet quit>quite
  rain>reign right>write role>rolled shirt>short sight>site so>sew son>soon sort>sought stationary>stationery sweet>sweat
  taught>thought ten>then the>there there>they_'re they>their tow>to used>use very>vary walk>wake war>wore week>weak
  went>when what>want which>witch which>with word>world work>word yo>you your>you_'re
`)
/** In these ways they never are: the first word stands where the second one does, too. */
const NEVER = waysOf(`
  again>against ago>age bare>bear book>took cloths>clothes ever>even fell>feel form>firm grass>glass hat>that his>him if>of
  known>know like>lake live>life lock>look locked>looked lose>lost mane>main might>night might>right now>know off>of on>own
  once>one own>now pear>pair peek>peak put>pot ready>read ship>shop site>sight sweat>sweet take>talk their>they wail>wall
  wake>walk want>wont weak>week why>way witch>which world>word write>right
`)
function waysOf(text) {
  return new Set(text.trim().split(/\s+/).flatMap(way => {
    const [one, other] = way.replaceAll('_', ' ').split(/[/>]/)
    return way.includes('/') ? [`${one}>${other}`, `${other}>${one}`] : [`${one}>${other}`]
  }))
}

/** How many words around a changed one are tagged anew. */
const AROUND = 5
/** So many places, out of all texts, teach what kind of word is wanted; at so many of them stands another word than was. */
const WANTED = { places: 1_000_000, changed: 500_000, least: 5, rounds: 6, thrift: 10, ease: 0.5 }
/** The same for each word of a pair. */
const RATHER = { places: 6000, changed: 2500, least: 3, rounds: 8, thrift: 6, ease: 0.5 }
/** A word is learnt at so many places more than the rarer one of its pair at most, lest that one be doubted everywhere. */
const TIMES = 10
/** Weights that are no greater tell next to nothing, and are left out. */
const SLIGHT = 0.125
/** In so many parts the texts judge each other. */
export const PARTS = 3
const WORKERS = 5

/** What is known of a place where `other` stands in place of some words. */
function changed({ words, low, tags }, from, to, other, tagger) {
  const swap = other.split(' ')
  const lower = swap.slice()
  if (/^\p{Lu}/u.test(words[from]) && words[from] !== 'I' || other === 'i') swap[0] = swap[0][0].toUpperCase() + swap[0].slice(1)
  const first = Math.max(0, from - AROUND)
  const told = tagger.of([...words.slice(first, from), ...swap, ...words.slice(to, to + AROUND)])
  return context([...low.slice(0, from), ...lower, ...low.slice(to)], [...tags.slice(0, first), ...told, ...tags.slice(to + AROUND)], from, from + swap.length)
}

/** A number below `most`, the same ones each time. */
function dice(seed) {
  let state = seed
  return most => ((state = Math.imul(state, 1664525) + 1013904223 | 0) >>> 0) / 2 ** 32 * most
}

/** By word of the pairs, how much more often it is of a kind than words are at all. */
function kindsOf(texts) {
  const all = {}
  const counts = new Map(PAIRS.flat().filter(word => !word.includes(' ')).map(word => [word, {}]))
  for (const { low, tags } of texts) low.forEach((word, at) => {
    const row = counts.get(word)
    all[tags[at]] = (all[tags[at]] ?? 0) + 1
    if (row) row[tags[at]] = (row[tags[at]] ?? 0) + 1
  })
  const sum = row => Object.values(row).reduce((one, other) => one + other, 0)
  const total = sum(all)
  // Half a word more of every kind, lest one that was never met be held impossible.
  return Object.fromEntries([...counts].map(([word, row]) => [word, Object.fromEntries(Object.entries(all)
    .map(([tag, often]) => [tag, Number((((row[tag] ?? 0) * total / often + 0.5) / (sum(row) + 0.5)).toPrecision(3))])
    .filter(([, more]) => more > 0.001))]))
}

/** The model of what kind of word a place wants. */
function wantedOf(texts, tagger) {
  const mates = new Map()
  for (const [one, other] of PAIRS) if (!`${one}${other}`.includes(' ')) for (const [word, mate] of [[one, other], [other, one]]) mates.set(word, [...mates.get(word) ?? [], mate])
  const outcomes = [...new Set(texts.flatMap(({ tags }) => tags))].sort()
  const strangers = [...mates.keys()]
  const total = texts.reduce((sum, { words }) => sum + words.length, 0)
  const roll = dice(5)
  const rows = []
  for (const text of texts) text.words.forEach((word, at) => {
    if (!/^\p{L}/u.test(word)) return
    const others = mates.get(text.low[at])
    // Words of the pairs teach the most.
    const chosen = roll(total) / (others ? 1.3 : 0.6)
    if (chosen >= WANTED.places) return
    const outcome = outcomes.indexOf(text.tags[at])
    const swap = others ?? strangers
    rows.push({ outcome, features: chosen < WANTED.changed ? changed(text, at, at + 1, swap[Math.floor(roll(swap.length))], tagger) : context(text.low, text.tags, at, at + 1) })
  })
  const seen = examples(rows.length, no => rows[no], WANTED.least)
  return written(seen, learnt(seen, outcomes.length, WANTED), outcomes)
}

/** Some of a list, spread over all of it. */
const some = (list, most) => list.length <= most ? list : Array.from({ length: most }, (_, no) => list[Math.floor(no * list.length / most)])

/** By word of the pairs, the places where it stands. */
function placesIn(texts) {
  const members = membersOf(PAIRS.map(words => ({ words })))
  const places = PAIRS.map(() => [[], []])
  for (const text of texts) text.low.forEach((word, from) => {
    for (const { pair, no, parts } of members.get(word) ?? []) if (stands(text.low, from, parts)) places[pair][no].push({ text, from, to: from + parts.length })
  })
  return places
}

/** How likely a written word may be and still be doubted. */
const LIMITS = [0.0003, 0.0005, 0.001, 0.002, 0.003, 0.005, 0.007, 0.01, 0.015, 0.02, 0.03, 0.045]
/** So much a good word that is doubted takes away; all the wrong ones of a pair are worth one. */
const HARM = { everyday: 0.03, other: 0.3 }
/** A word in the prose that is like an author's own counts for so many elsewhere. */
const NEAR = 8
/** A limit that finds fewer of the wrong words is none. */
const WORTH = 0.05
/** So many good places of a word are looked at, and so many wrong ones. */
const SEEN = { good: 60_000, wrong: 400 }

/**
 * The highest limit that finds many wrong words and hardly a good one; 0 where none does. `good` are rows of a chance and of
 * how many places it stands for, `wrong` are chances.
 */
function limitOf(good, wrong, everyday) {
  let [best, least] = [0, 0]
  const below = limit => good.reduce((sum, [chance, many]) => chance < limit ? sum + many : sum, 0)
  for (const limit of LIMITS) {
    const found = wrong.filter(chance => chance < limit).length / wrong.length
    // Those just above would be doubted in the next text; of a rare word little is proved.
    const unproved = good.length < 2000 ? (everyday ? 600 : 1500) * limit / (good.length + 5) : 0
    const gain = found - HARM[everyday ? 'everyday' : 'other'] * ((below(limit) + below(2 * limit)) / 2 + 0.15 + unproved)
    if (found > WORTH && gain > best) [best, least] = [gain, limit]
  }
  return least
}

/**
 * What tells the words of one pair apart, and their limits. `places` are those of either word. Their texts have the number of
 * a `part`, which a model judges that was taught by the others; those without one only teach, and those that `judge` never do.
 */
function pairOf(words, places, leaning, tagger) {
  const teaching = places.map(all => all.filter(({ text }) => !text.judges))
  const most = Math.min(RATHER.places, 200 + TIMES * Math.min(...teaching.map(({ length }) => length)))
  const as = ({ text, from, to }) => context(text.low, text.tags, from, to)
  const row = (features, outcome, { text }, swapped) => ({ features, outcome, swapped, part: text.part, leaning: leaning(features, words) })
  const rows = teaching.flatMap((all, outcome) => {
    const chosen = some(all, most)
    return [
      ...chosen.map(place => row(as(place), outcome, place, false)),
      ...some(chosen, RATHER.changed).map(place => row(changed(place.text, place.from, place.to, words[1 - outcome], tagger), outcome, place, true)),
    ]
  })
  // Of rare words little is known, and more of it counts.
  const how = { ...RATHER, thrift: 2 + (RATHER.thrift - 2) * Math.min(1, rows.length / 4000) }
  const models = Array.from({ length: PARTS }, (_, part) => between(rows.filter(row => row.part !== part), how))
  const likely = (features, leaning, part, no) => {
    const second = chance(features.reduce((sum, name) => sum + (models[part].get(name) ?? 0), leaning))
    return no ? second : 1 - second
  }
  const least = words.map((word, no) => {
    const way = `${word}>${words[1 - no]}`
    const judging = places[no].filter(({ text }) => text.part !== undefined)
    const seen = some(judging, SEEN.good)
    const good = seen.map(place => {
      const features = as(place)
      return [likely(features, leaning(features, words), place.text.part, no), place.text.near ? NEAR : judging.length / seen.length]
    })
    const wrong = some(rows.filter(({ swapped, outcome, part }) => swapped && outcome !== no && part !== undefined), SEEN.wrong)
    return NEVER.has(way) || !wrong.length ? 0 : limitOf(good, wrong.map(({ features, leaning, part }) => likely(features, leaning, part, no)), EVERYDAY.has(way))
  })
  return { words, least, weights: least.some(Boolean) ? between(rows, how) : new Map() }
}

/**
 * The pairs with their limits, and both models. The `texts` are sentences with their `words`, in small letters too (`low`),
 * and `tags`; `pos` and `dict` are what tags them.
 */
export async function alike(texts, pos, dict) {
  const tagger = postagger(model(pos), tagdict(dict))
  const teaching = texts.filter(({ judges }) => !judges)
  const kinds = kindsOf(teaching)
  const wanted = wantedOf(teaching, tagger)
  const parts = await Promise.all(Array.from({ length: WORKERS }, (_, worker) => new Promise((done, failed) => {
    new Worker(new URL(import.meta.url), { workerData: { worker, texts, pos, dict, kinds, wanted: wanted.bytes } }).once('message', done).once('error', failed)
  })))
  const told = PAIRS.map((_, no) => parts[no % WORKERS][Math.floor(no / WORKERS)]).filter(({ least }) => least.some(Boolean))
  const names = new Map()
  const weights = told.flatMap(({ weights }, pair) => [...weights].filter(([, weight]) => Math.abs(weight) > SLIGHT).map(([name, weight]) => (names.set(`${pair} ${name}`), weight)))
  const rather = written({ names }, { first: Uint32Array.from({ length: weights.length + 1 }, (_, at) => at), outs: new Uint8Array(weights.length), weights }, ['second'])
  const used = new Set(told.flatMap(({ words }) => words))
  return { words: { pairs: told.map(({ words, least }) => ({ words, least })), kinds: Object.fromEntries(Object.entries(kinds).filter(([word]) => used.has(word))) }, wanted, rather }
}

if (!isMainThread && workerData?.texts) {
  const { worker, texts, pos, dict, kinds, wanted } = workerData
  const tagger = postagger(model(Buffer.from(pos)), tagdict(Buffer.from(dict)))
  const leaning = leaningOf(model(Buffer.from(wanted)), kinds)
  const places = placesIn(texts)
  parentPort.postMessage(PAIRS.flatMap((words, no) => no % WORKERS === worker ? [pairOf(words, places[no], leaning, tagger)] : []))
}
