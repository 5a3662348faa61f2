import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language/speakers'
import { isFault } from '../../../../../src/main/language/packagefile'

const speaker = load('en-US')
// Stops the file while it loads, before a test is registered, if the package gives a fault instead
// of a speaker. It also narrows the type, so that check can be called on the constant further
// down.
assert.ok(!isFault(speaker))

/** What learners of English write, by kind, with what is wrong and what is offered first. */
const FAULTS: Record<string, string> = {
  'a counted noun without an article': `
    My sister is [dentist > a dentist] and works in a hospital.
    We have [small garden > a small garden] behind the house.
    I always use [dictionary > a dictionary] when I read.
    He was waiting for us at [airport > the airport].
    [Laptop > A laptop] is too expensive for me.
    He works as [electrician > an electrician].
    The soup was cold and [waiter > the waiter] was rude.
    It was [best > the best] day of my life.`,
  'a preposition or companion from another language': `
    I saw it [in > on] Instagram.
    [In > On] the second day we visited a museum.
    She always [helps to > helps] her parents.
    There [have > are] many parks in my city.
    I run in the park [everyday > every day].
    We live in [same > the same] street.
    I went there [with the > by] train.
    We stayed there [during > for] three weeks.
    He [told > said] that he was ill.
    This is a film [who > that] makes you cry.
    We train twice [in the > a] week.
    The flat is [near of > near] the station.
    He moved out [in > at] the age of 18.
    We play [the tennis > tennis] on Mondays.
    I [am not agree > do not agree] with her.
    Let me know [until > by] Friday.`,
  'a time that is said, and another tense': `
    My uncle [has sold > sold] his car two weeks ago.
    We [know > have known] each other since primary school.
    He said that he [can > could] cook.
    Last summer my cousins [come > came] to see us.
    When I [will be > am] rich, I will travel.
    If I [would have > had] a car, I would drive.
    I was reading when I [have heard > heard] the bell.`,
  'a second verb in the wrong form': `
    You need [buy > to buy] a ticket.
    I got used to [get > getting] up early.
    The film is worth [to see > seeing].
    My mother wants [I study > me to study] law.
    I [am live > live] in Rome.
    You must [learning > learn] the words.
    She is afraid of [to fly > flying].
    I need [that you help > you to help] me.
    My dream is [travel > to travel] around the world.`,
  'words in the order of another language': `
    My sister [drinks never > never drinks] a coffee.
    It is [a house very old > a very old house].
    Where [you > do you] live?
    What time [opens the shop > does the shop open]?
    My [uncle he > uncle] works at sea.
    These are the rules which we must [follow them > follow].
    He forgot the word, so he looked [up it > it up] again.
    Tell me how [can I > I can] help you.
    She bought [yesterday a new coat > a new coat yesterday].`,
  'many, and a word as if it were one': `
    More and more [tourist > tourists] visit our town.
    My brother [like > likes] football.
    Most people [thinks > think] so.
    One of my [cousin > cousins] lives in Spain.
    She opens the door and [look > looks] at me.
    Many [tourist > tourists] visit the castle.
    I know someone who [work > works] there.
    Learning a language [open > opens] many doors.
    I do not like people who [smokes > smoke].`,
  'the words that lead a sentence in': `
    [However > However,] the rooms were too small.`,
}

/** What is only looked for where a chapter shows that its author still learns English. */
const BOLD: Record<string, string> = {
  'words in the order of another language': `
    She [arrives always > always arrives] in a hurry.
    You can see how [was our town > our town was] before.
    He had [an accident small > a small accident].
    My aunt speaks [very well Spanish > Spanish very well].
    He drove [the car of my uncle > my uncle's car].
    She takes [lessons of English > English lessons].`,
  'articles': `
    My neighbour bought [skateboard > a skateboard].
    The colour of [sea > the sea] was wonderful.
    I like [the music > music] and old films.`,
  'tenses': `
    Everyone said that you [are > were] crazy.
    We arrived at ten and [rent > rented] a car.
    When I was small, my parents often [take > took] me to the beach.
    At weekends we [are playing > play] basketball.
    When I [arrive > arrived], my boss was already there.
    The machine [doesn't work > hasn't worked] since last week.`,
  'verbs': `
    [Live > Living] alone is very expensive.
    My sister wanted [jump > to jump] into the water.
    We heard a noise that [come > came] from the well.
    In Paris everybody [speak > speaks] French.
    The [bus > bus is] always full.`,
  'sentences': `
    He is tall[, > ;] he has blue eyes.
    [After > After that,] we drank a coffee.
    I was so [nervous, that > nervous that] I forgot my name.
    The [trainer > trainer's] name is Vicky.
    He came late, [what > which] surprised everybody.`,
}

/** The text with what is marked in it and the first offer. */
const told = (text: string, learner = false): string => {
  // The rebuilt text so far, and the offset in the source just behind the last find copied into
  // it.
  let [said, end] = ['', 0]
  // The finds have to come in order of their place and must not overlap. With one that began
  // before end, the slice between them would be empty and the shared letters would be written
  // twice.
  for (const { at, length, replacements } of speaker.check(text, undefined, learner)) {
    said += `${text.slice(end, at)}[${text.slice(at, at + length)} > ${replacements[0]}]`
    end = at + length
  }
  // With no finds end is still 0 and the whole text comes back as it was, which is what the tests
  // of good sentences rely on.
  return said + text.slice(end)
}
/**
 * The outer trim takes off the line breaks around a block, which would otherwise give an empty
 * first and last row; the inner one removes the indentation. The kinds are dropped, so they serve
 * the reader and not the test.
 */
const rowsOf = (kinds: Record<string, string>) => Object.values(kinds).flatMap(rows => rows.trim().split('\n').map(row => row.trim()))
const plain = (row: string) => row.replace(/\[(.+?) > .*?\]/g, '$1')

test('mistakes of learners are found, and the right words are offered first', () => {
  const rows = rowsOf(FAULTS)
  // All rows are compared in one go, so a failure shows each row that differs and not just the
  // first.
  assert.deepEqual(rows.map(row => told(plain(row))), rows)
})

test('more of them are found where the author still learns English, and only there', () => {
  const rows = rowsOf(BOLD)
  assert.deepEqual(rows.map(row => told(plain(row), true)), rows)
  // The same rows without the flag must come back bare, with no find at all. A rule that begins to
  // speak in the ordinary mode fails here, even if its offer is right; its row then belongs among
  // those of FAULTS.
  assert.deepEqual(rows.map(row => told(plain(row))), rows.map(plain))
})

/** What looks like such a mistake and is none. */
const GOOD = `
  He went to bed, and she stayed at home with pen in hand.
  They went from door to door and from house to house.
  She was captain of the ship, and he was king.
  She had been teacher, nurse and mother to all of them.
  He need only ask, and they need not know.
  Then came winter, and with winter came the wolves.
  A man very like my father stood at the door. It was hard to say why.
  He has always loved her, and two years ago he told her so.
  What time is it? How beautiful the city looked!
  On the one hand he wanted to go; on the other he was afraid.
  However hard he tried, he could not remember.
  If you will follow me, sir, I will show you to your room.
  That last summer we were happy, and the last time I saw her she was smiling.
  He had three years, two dogs and a debt he could not pay.
  He knew what it was to be hungry, and she asked where the money had gone.
  For example, we go to town by car or on foot.
`
/** The same, where the rules for a learner's chapter speak as well. */
const PLAIN = `
  I live in a small town near the sea, and I go to school by bus.
  My sister is two years older than I am, and she wants to be a doctor.
  On Saturday we had dinner at home and went to bed early.
  He told me that he had lost his keys, so we waited for his wife.
  If you have time, come and see us in summer.
  I have never seen such a big dog, but he was friendly.
  She speaks Spanish very well, although she has never been to Spain.
  When I was ten, we moved to a house with a garden.
  Do you know where the station is? I always forget it.
  In my opinion, people should work less and read more.
  We stayed there for a week, and it rained every day.
  They sat there until morning, and she had not slept since morning.
`
// The first list is read in the ordinary mode and the second with the flag set, so a sentence
// guards only against the rules of the mode its list is run in.
test('good sentences that look like them are left alone', () => {
  const lines = (text: string) => text.trim().split('\n').map(line => line.trim())
  // The arrow around told is needed: map hands its callback the index as a second argument, which
  // would land in the learner parameter.
  assert.deepEqual(lines(GOOD).map(line => told(line)), lines(GOOD))
  assert.deepEqual(lines(PLAIN).map(line => told(line, true)), lines(PLAIN))
})
