/*
 * Checks the en-US speaker against slips of writers who are at home in English, with no learner
 * flag passed. The rows carry their own expected result: the marks are stripped, the bare sentence
 * is checked, and the finds with their first offers are written back in and compared with the row.
 * Good sentences take the same way and must come out unchanged. The last test counts finds after a
 * second filter, which weighs them against the speech they stand in. All tests use the one speaker
 * loaded at the top.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language/speakers'
import { isFault } from '../../../../../src/main/language/packagefile'
import { minded } from '../../../../../src/main/language/grammar/own/english/folk'

const speaker = load('en-US')
// A fault in place of a speaker fails here, while the file loads, and no test is registered. The
// check also gives the constant the type that told needs.
assert.ok(!isFault(speaker))

/** What authors write by mistake who are at home in English, by kind, with what is wrong and what is offered first. */
const FAULTS: Record<string, string> = {
  'a word that sounds alike': `
    She [peaked > peeked] at him through her fingers.
    The story had [peaked > piqued] his interest.
    He [poured > pored] over the maps until his eyes hurt.
    She gave him a [discrete > discreet] nod.
    The news didn't seem to [effect > affect] him at all.
    He was a man [who's > whose] face you forgot the moment he left.
    The old woman walked [passed > past] the church.
    He walked right [passed > past] me without saying hello.
    A black car rolled slowly [passed > past] the gate.
    He counted to ten and tried to [breath > breathe] slowly.
    Everything went [quite > quiet] when she came in.
    The old man [lead > led] them through the woods last night.
    She [payed > paid] the driver and got out.
    They all [new > knew] what was coming.
    She gave him a [complement > compliment] on his tie.
    It was so [quite > quiet] in the church that you could hear the candles burn.
    “I think [your > you're] making a terrible mistake,” she told him.
    The two [boy's > boys] ran down the hill.
    The three [dog's > dogs] barked all night.
    [Her and her sister > She and her sister] lived above the bakery.
    “[Him > He] is the one who broke the window,” said the girl.
    His [patients was > patience was] wearing thin.
    His father was quiet, and he was quiet [to > too].`,
  'a word that its company tells apart': `
    The horse tossed its long black [main > mane].
    The dog wagged its [tale > tail].
    She climbed the [stares > stairs] to the attic, and the bottom one creaked.
    The bride lifted her [vale > veil].
    The floorboards [creeked > creaked] under his feet.
    His hands were [griping > gripping] the wheel.
    He was the [soul > sole] survivor of the crash.`,
  'a form that its subject or its helper rules out': `
    Everybody in the village [know > knew] what happened to the miller, and he was glad.
    I could see that her hand [were > was] trembling.
    He had [know > known] her since they were children.
    It was the largest cat she had ever [saw > seen].
    The captain [lead > led] them up a ladder that had seen better days.
    This is the [worse > worst] coffee I have ever tasted.
    He is twice as strong [than > as] his brother.`,
  'a small word or a sign that is missing': `
    He stood there for [moment > a moment] and turned away.
    She [has > has been] living in that tower since she was a girl.
    What time does the last train leave[. > ?]
    We spent the evening with the [Miller's > Millers].`,
  'a letter gone astray': `
    He had come all the way [form > from] Boston.
    They had known each other [form > from] the first day of school.
    He looked at her for a moment and [the > then] he turned away.
    The knight drew his [word > sword] and stepped forward.
    I thought [if > of] him often.
    The old man shook [this > his] head.
    We sat on [then > the] porch and watched the storm.
    She ran her fingers [trough > through] his hair.
    She took the keys [of > off] the hook by the door.
    She turned [of > off] the lamp and lay listening.
    She opened the door and saw [than > that] the room was empty.
    She had left a light on [in the in the > in the] kitchen.`,
  'a common word that its neighbors rule out': `
    They left [there > their] coats in the car.
    She was happier [then > than] she had ever been.
    He would rather lose the house [then > than] sell it to his cousin.
    I [no > know] what you did.`,
  'one word written as two': `
    He looked at [him self > himself] in the mirror.
    She was [a lone > alone] in the house.
    He picked up his coat [any way > anyway] and walked out into the rain.
    He didn't want to go, but he went [any way > anyway].`,
  'a small word left out': `
    She thanked him [the > for the] flowers.
    He asked me [I > if I] wanted a drink.
    She [looked > looked at] him for a long time.
    He had no idea what [to > to do] next.
    It was [one the > one of the] coldest nights of the year.
    She put the letter back in [drawer > the drawer] and turned the key.
    She put the cup down on [table > the table] and went to the window.
    [He going > He was going] to tell her the truth.
    They had been married for [than > more than] twenty years.
    I don't want [talk > to talk] about it.
    The waiter brought them [bottle > a bottle] of red wine.
    He got out of the car and [walked > walked to] the front door.`,
  'a verb far from its subject': `
    The list of names he had found in her desk [were > was] longer than he remembered.
    The smell of wet coats and old newspapers [were > was] the first thing she noticed.
    One of the men by the bar [were > was] looking at her.
    The photographs that hung above the piano [was > were] of people he had never met.`,
  'the present in a tale of the past': `
    She opened the window, [leans > leaned] out, and called his name.
    He walked into the bar, sat down, and [orders > ordered] a beer.
    When I got home, my father [is > was] sitting at the kitchen table.
    Yesterday he [comes > came] by the office.
    He [picks > picked] up the gun and walked to the window.`,
  'a comma or a sign too many': `
    The man in the gray [coat, > coat] was still standing on the corner.
    She [knew, > knew] that he was lying.
    He put the [gun, > gun] on the table and raised his hands.
    The reason she [left, > left] was that she couldn't stand the quiet.
    “I’ll be there in ten [minutes > minutes,]” she said.
    “Where are you going[,? > ?]” he asked.
    When he came in [she, > she] was asleep.
    The man, who lived next [door > door,] was a retired pilot.
    [However > However,] he never mentioned the money again.
    He told her [that, > that] the train had already left.
    She bought apples, pears [and, > and] a loaf of bread.
    “I don’t believe [you > you,] Mark,” she said.
    “What are you doing [here”? > here?”] she asked.`,
}

/** The text with what is marked in it and the first offer. */
const told = (text: string): string => {
  // The text written so far, and how far the source has been copied.
  let [said, end] = ['', 0]
  // Relies on finds sorted by place and free of overlaps, since end only remembers the last one. A
  // find that reached back into the one before would repeat its letters in the result.
  for (const { at, length, replacements } of speaker.check(text)) {
    said += `${text.slice(end, at)}[${text.slice(at, at + length)} > ${replacements[0]}]`
    end = at + length
  }
  // Adds what follows the last find. Without finds this is the whole text, unchanged.
  return said + text.slice(end)
}
/**
 * The blocks begin and end with a line break, which the first trim removes so that no empty row is
 * checked; the second takes off the indentation of each row.
 */
const lines = (text: string) => text.trim().split('\n').map(line => line.trim())
/**
 * Turns a row into what the author wrote by keeping the left side of each mark: "a light on [in
 * the in the > in the] kitchen" becomes "a light on in the in the kitchen". The left side needs at
 * least one character, so a missing word cannot be marked as an empty gap and has to be shown on a
 * neighbor.
 */
const plain = (row: string) => row.replace(/\[(.+?) > .*?\]/g, '$1')

// Each kind becomes a test of its own with the kind in its name, so one that fails leaves the
// others running and tells where to look.
for (const [kind, text] of Object.entries(FAULTS)) test(`found, with the right word first: ${kind}`, () => {
  const rows = lines(text)
  // The comparison covers the extent of a find as well as its offer. A word left out is marked on
  // a word beside it, which the offer repeats: "[looked > looked at]" on the word before, "[the >
  // for the]" on the word after. A rule that marks the other neighbor fails, even if the mended
  // sentence would read the same.
  assert.deepEqual(rows.map(row => told(plain(row))), rows)
})

/** What looks like such a mistake and is none. */
const GOOD = `
  Sales peaked in June, and the road peaked at the pass.
  He poured tea over the sugar and the main road was empty.
  She looked him in the eye and then looked him up and down.
  They went from door to door, hand in hand, from floor to ceiling.
  He had to clear out the office and walk the dogs.
  She left Rome in May and lives in Paris now.
  The man who said the boys were here left at once.
  The next day, was it Monday, they met again.
  In the end, the house stood empty.
  He was the only person in the house who knew.
  They came on the last evening but two of the appointed year.
  It was long after noon when he climbed on to the roof.
  They reached the village to form a guard.
  On and on and on they walked, and what he was he was by luck.
  Those who went right passed the others who went left.
  I’d rather walk home then drive back for the bags.
  “I think your making a fuss about it,” she said, “was what hurt him.”
  People who knew each other form a circle, and the rest wait.
  I know your right hand is hurt, and I am glad your home is safe.
  The cat, which lay on the chair his father had made. However he tried, he never won.
  “I trust you Mr. Brown will be told,” he said. “I hate you Smiths.”
  When she told him that, he was silent. They sold apples and, the year being good, pears.
  Who said “no”? she wondered. They gave the ship its complement, and the tide was up.
  The horse that ran slowly passed the post last, and the room went quite dark.
  He could not find the house any way and gave up.
  He was too tired to eat, or rather that was what he said.
  They arrived to the sound of bells, and the waiter put the plates on table nine.
`
// Many of these are near twins of rows above. "He walked right passed me" is marked, but in "Those
// who went right passed the others" the same two words are correct, because "passed" is the verb.
// A rule widened to catch more slips can trip here, so both lists have to hold after a change.
test('good sentences that look like them are left alone', () => {
  // told can be handed to map directly only because it takes a single parameter. With a second
  // one, map would pass the index of the row into it.
  assert.deepEqual(lines(GOOD).map(told), lines(GOOD))
})

test('a letter gone astray is marked in direct speech as well, whoever speaks a dialect elsewhere', () => {
  // Both slips stand inside quotation marks in speech that is otherwise standard English, so being
  // in a speech must not be enough to drop them.
  for (const text of ['“Thank your,” she said.', '“You should of told me,” she said.']) {
    // Exactly one find has to pass the filter. Only the number is checked here, not the place or
    // the offer.
    assert.equal(speaker.check(text).filter(minded(text, 'said')).length, 1)
  }
  // The slip "should of" from the loop again, now beside "ain’t" in the same speech. The second
  // argument of minded is the same as above, so it is the wording of the speech that changes the
  // result.
  const meant = '“You should of told me, and I ain’t going,” she said.'
  // Zero covers the whole text: neither "should of" nor anything else the speaker may find in this
  // sentence is let through.
  assert.equal(speaker.check(meant).filter(minded(meant, 'said')).length, 0)
})
