/*
 * Holds the loaded English speaker to three promises: it finds a known fault with the right rule,
 * place and first offer, it stays silent on sound sentences that resemble faults, and its marks
 * can be filtered by who is speaking. The first two work on tables of plain lines, turned into
 * texts for `check`, whose marks are written back as readable strings and compared. The last
 * passes the marks through `minded`, which gives a filter for one text and one setting. All tests
 * share one speaker, loaded when the module is evaluated.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language/speakers'
import { minded } from '../../../../../src/main/language/grammar/own/english/folk'
import { isFault } from '../../../../../src/main/language/packagefile'

const speaker = load('en-US')
// `load` can return a fault in place of a speaker. Stopping here gives one clear failure at the
// start, and it narrows the type so that `speaker.check` may be called below.
assert.ok(!isFault(speaker))

/** By kind, sentences with what is wrong and what is offered first: "He [have > has] no money." */
const FAULTS: Record<string, string> = {
  ENGLISH_MISSING: `
    She handed him a [cup > cup of] tea and sat down.
    He was trying [open > to open] the fridge with one hand.`,
  ENGLISH_REPEATED: `
    She opened [the the > the] door.
    The children [played played > played] outside.`,
  ITS_ITS: `
    [Its > It's] raining again.
    [Its > It's] a cold night.
    The dog wagged [it's > its] tail.
    The cat washed [it's > its] own face.`,
  YOUR_YOURE: `
    [Your > You're] late.
    I think [your > you're] going to like it.
    Put [you're > your] coat on.`,
  THEIR_THERE: `
    [Their > There] is a house on the hill.
    They went to [there > their] own house.
    [Their > They're] going to the beach.`,
  WHOSE_WHOS: `
    He asked [who's > whose] house it was.
    [Whose > Who's] there?`,
  TOO_MUCH: `
    It was [to > too] late for him.
    They went [too > to] the park.`,
  THAN_THEN: `
    He was older [then > than] his brother.
    First we ate, [than > then] we went home.`,
  ENGLISH_SOUNDS: `
    He did not want to [loose > lose] his way.
    The noise doesn't [effect > affect] me.
    He walked [passed > past] the church.
    I am [quiet > quite] sure that he knows.
    They washed [there > their] hands and sat down.`,
  ENGLISH_HAVE: `
    He could [of > have] gone home.`,
  ENGLISH_EXPRESSIONS: `
    It [depends of > depends on] the weather.
    We [arrived to > arrived at] the hotel shortly after nine.
    You are [suppose > supposed] to wait.
    He had neither time [or > nor] money.`,
  ENGLISH_COMPANIONS: `
    We [discussed about > discussed] the plan.`,
  ONE_WORD: `
    [Some body > Somebody] was there.`,
  A_AN: `
    She ate [a > an] apple.
    He waited [a > an] hour.
    She had [an > a] house near a university.`,
  ENGLISH_ARTICLE: `
    She has [car > a car].`,
  ENGLISH_AGREEMENT: `
    He was under a car that [belong > belonged] to a dentist.
    Grandpa always [say > says] that a roof is worth more than a garden.
    He [have > has] no money.
    We [was > were] late for the train.
    She [don't > doesn't] like coffee.
    The box of chocolates [were > was] empty.
    The old man [sit > sits] by the window every evening.
    There [is > are] many people in the square.
    Everybody [know > knows] that he is lying.
    One of the boys [were > was] crying.
    My sister and I [was > were] tired.`,
  DID_PAST: `
    He didn't [went > go] home.
    Does she [likes > like] tea?`,
  ENGLISH_MODAL: `
    She will [went > go] home.`,
  ENGLISH_INFINITIVE: `
    She wants to [goes > go] home.`,
  ENGLISH_PERFECT: `
    She had [ate > eaten] the cake.`,
  ENGLISH_BE: `
    I [am agree > agree] with you.`,
  ENGLISH_SECOND_VERB: `
    I enjoy [to read > reading] books.`,
  ENGLISH_GERUND: `
    He left without [say > saying] a word.`,
  ENGLISH_MAKE: `
    He let me [to drive > drive] his car.`,
  ENGLISH_PAST_LEARNERS: `
    Yesterday the men [go > went] to the market.
    I [have seen > saw] him yesterday.`,
  ENGLISH_NUMBER: `
    He bought these two [book > books].
    Every [days > day] was the same.`,
  ONE_OF_THE: `
    It was one of the old [house > houses].`,
  ENGLISH_MUCH: `
    There were too [much > many] people.`,
  ENGLISH_APOSTROPHE: `
    My [fathers > father's] house is old.
    I [dont > don't] know.`,
  ENGLISH_PRONOUN: `
    He gave it to [she > her].
    It stays between you and [I > me].`,
  ENGLISH_DEGREE: `
    This one is [more better > better].`,
  ENGLISH_ADVERB: `
    She sings very [beautiful > beautifully].`,
  ENGLISH_NO_NO: `
    He didn't say [nothing > anything].`,
  ENGLISH_CAPITAL: `
    Then [i > I] went home.`,
  ENGLISH_SPEECH: `
    "I am tired[. > ,]" he said.`,
}

// The whole check is asked, not the single rule named by the key. A row therefore also fails when
// the right rule speaks but another one speaks beside it.
test('each rule of the program finds its fault, offers the right words first, and nothing else is found there', () => {
  // Collected over all the rules, so that a change to one rule shows each row it upset in a single
  // run.
  const wrong: string[] = []
  // The key is part of what is expected: it has to be spelled as the rule reports itself. A fault
  // caught by a different rule counts as wrong, even when the offer is right.
  for (const [id, rows] of Object.entries(FAULTS)) {
    // One row to a line. The inner trim takes off the indentation of the template, which would
    // otherwise be part of the sentence that is checked.
    for (const row of rows.trim().split('\n').map(line => line.trim())) {
      // Keeps what stands before the arrow, so "He [have > has] no money." is checked as "He have
      // no money." Both sides of the arrow need at least one character, so a missing word is shown
      // by way of its neighbour, as in "[open > to open]".
      const text = row.replace(/\[(.+?) > .+?\]/, '$1')
      // Each mark is written back in the notation of the table. A mark at 3 with a length of 4 and
      // "has" as its first offer turns "He have no money." into "He [have > has] no money." again.
      // Later offers are not looked at. A mark without an offer would show "undefined" after the
      // arrow and so fail.
      const found = speaker.check(text).map(({ rule, at, length, replacements }) => `${rule}: ${text.slice(0, at)}[${text.slice(at, at + length)} > ${replacements[0]}]${text.slice(at + length)}`)
      // One string comparison covers rule, place, length, offer and number of marks. The span must
      // be the bracketed one to the letter: marking "He have" and offering "He has" would mend the
      // sentence just as well and still fail. Two marks are joined by a semicolon and cannot equal
      // a single row.
      if (found.join('; ') !== `${id}: ${row}`) wrong.push(`${id}: ${row}, found ${found.join('; ') || 'nothing'}`)
    }
  }
  assert.deepEqual(wrong, [])
})

/** What looks like a fault and is none: how people speak, old turns of phrase, and words that are more than one thing. */
const GOOD = `
  All she ever did was write, and he took the bottle off the shelf.
  She told the woman what had happened to her dog.
  The people we wait for are women, and all he could see were the masts.
  The road grew steeper as Maria climbed.
  The dog began to bare its teeth, and the room was not bare.
  She even thought he was handsome. It wasn’t any different the next day.
  Clean cloths and hot water were called for, and her family live in Leeds.
  No body has ever been found, and before the week ends he will be dead.
  The man we spoke to said nothing, and I was broke.
  He opens his hand and lets go of the rope.
  There was ten minutes of silence, and England were two up.
  The man she loved loved his mother.
  “We was robbed,” said the old sailor. “He don’t know nothing, and I ain’t going.”
  It was their will to go, and they own houses.
  He could of course go home.
  He was older then, and wiser.
  It was your welcome that pleased me, and he spoke of your going to London.
  They let him see how he can walk. They insisted that he go alone.
  If I were you, I would not let the dog eat it.
  She was one of the family. One of the crew was ill.
  Neither of them read or wrote.
  Some bodies were there.
  What he did was wrong, and all he had went up in smoke.
  A number of people were waiting, and the police have left.
  She had had enough. He knew that that was true.
  Does the man who lives here know what he wants?
  The money she had went to him.
  He gave her her book and went on on foot.
  The news is bad, and ten years is a long time.
  I told you where the money is. She was there last night, and you weren’t here the night he died.
  He drove the car past the house. It was quiet now. The sky was lightening.
  A log fell in the grate. She filled her pail and called the dog to heel.
  The village witch was ninety years old, and a pale form moved through the trees.
  He gave the order to loose the dogs. It is better to reign in Hell.
  The dose she gave him was small. It’s like your—
  He stared at the phone. On the morning he left, it rained. They met in the back yard soon after noon.
  There was no body. My head aches. He’s got a way with horses, and he bought them all a round.
  It was a live wire. It was warmer then in the valley. He had travelled in Italy.
  He came in to the smell of bacon. Her skirt reached to the floor, and fortune smiled on her.
  She was ashamed for him. They listened the whole night through. What kind of world is this?
  Outside it were the masts of three hundred ships. Seldom have I seen such a thing.
  The door opened, and there stole across the carpet a very small hedgehog.
  One must needs be careful. Would I had never come. How do the village elders decide?
  Her every word was law, and your only hope was to run. She wondered whose it was.
  She could only drive automatic. It was an uninhabited island, and such an one I never saw.
  Here and there broken bottles caught the light. Some student must have taken it, as was his wont.
  It just hung there. Elizabeth, Kitty, and Darcy were late. If there were a way, he would find it.
  The Fox and Hounds was shut. Who am I, and whom have we here? Why cannot he afford it?
  It was a question of important and essential works. The knight and his horse were tired; he died for want of water.
  He put a hand to the small of her back. "Good morning," said the knight. The sole of his boot flapped, and he broke the roll in two.
  Shortly after four the bell rang. He gave this some thought. What she was instead was tired, and where we were was anybody's guess.
  I don't know whose the other ten were. He had got to sixty-eight, and was none the less welcome. It's over, but not over over.
  When I told Mr Bell he gave me a detention. If you must knead something, make bread.
  She stared at the car. The heat was beating down. He limped to the gate, and the soldiers shrugged. The lawn sloped down to the water.
  She ran the shop and he did the books. They walked the beach at night. She got out the box and opened it. He found instead a key.
  It was last night that he called. He thanked her the next morning. They left room for a seventh. Then came the phone.
  He described me as difficult. Remind me on the way home. She knew the words and said them aloud. It belonged at the bottom of the sea.
  She took one off the pile. He fell as if shot. Don't outstay your welcome. She lied every time. They all accept me. His patients wore masks.
  He watched the sun rise. His bare foot touched the floor. He took hold of the ledge, and started at her touch. How should I know.
  The last summer I saw him he was brown. He was late to work again. He sold shoes by day and sang by night. This rules him out.
  There was only one that fit. He is born in Leeds in 1820. They made sport of him. It was more funny than sad. In that house what he said was law.
  "He leave it to you?" said the sheriff. "Somebody call a doctor!" People hear of it and buy shoes. It was no use.
  The weak go to the wall. She'd led since the gun. Were I a slug, I should live in Kent. Rumble, went the bag. They watched the trains go past.
  She put on the coat and found that it fit. Nine years was a long time. The roof wants mending, and he wants looking after. Off went the light.
`
// Guards against false alarms, so a rule made broader to catch a new fault has to pass here too.
// Many lines put a word from the faults above into a place where it is right, such as "He could of
// course go home." beside "He could [of > have] gone home."
test('good sentences are left alone', () => {
  // A line is checked as one text, though it may hold several sentences, so what a rule carries
  // from one sentence to the next is tried as well. The message shows the marked words with up to
  // 20 characters before them. `Math.max` is needed for a mark near the start, where a negative
  // index would count from the end of the line.
  const found = GOOD.trim().split('\n').flatMap(line => speaker.check(line.trim()).map(({ rule, at, length }) => `${rule}: ${line.trim().slice(Math.max(0, at - 20), at)}[${line.trim().slice(at, at + length)}]`))
  // Comparing with an empty list, rather than asking whether there are marks, prints each false
  // alarm with its rule and its context.
  assert.deepEqual(found, [])
})

// The same marks are filtered in two ways, and what differs between the results is what the
// setting `said` takes away.
test('who is at home in English means what only learners get wrong, and has people speak as they like', () => {
  // `minded` gets the text as well as the setting, and returns the predicate that `filter` applies
  // to each mark. The result is reduced to the marked words, so rule names and offers play no part
  // here.
  const left = (text: string, dialect: 'said' | null) => speaker.check(text).filter(minded(text, dialect)).map(({ at, length }) => text.slice(at, at + length))
  // Each case gives the text, what is left with `null`, and what is left with `said`. The missing
  // article of "in bank" goes with `said`. "He have no money" goes too when the porter says it
  // between quotation marks, but "The porter have no money" stays, because there the narrator
  // speaks. "it’s" for "its" stays as well: it is a slip of writing.
  const cases = [
    ['He works in bank, and he was very happy.', ['bank'], []],
    ['“He have no money,” said the porter. “Me own mother says so.”', ['have', 'Me'], []],
    ['The porter have no money, and the dog wagged it’s tail.', ['have', 'it’s'], ['have', 'it’s']],
  ] as const
  // The two results are compared as a pair, so a failure shows both settings side by side.
  for (const [text, alone, said] of cases) assert.deepEqual([left(text, null), left(text, 'said')], [alone, said])
})
