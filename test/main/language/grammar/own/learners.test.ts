import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../../src/main/language'
import { isFault } from '../../../../../src/main/language/packagefile'

const speaker = load('en-US')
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

test('mistakes of learners are found, and the right words are offered first', () => {
  const wrong: string[] = []
  for (const [kind, rows] of Object.entries(FAULTS)) {
    for (const row of rows.trim().split('\n').map(line => line.trim())) {
      const text = row.replace(/\[(.+?) > .*?\]/g, '$1')
      let [said, end] = ['', 0]
      for (const { at, length, replacements } of speaker.check(text)) {
        said += `${text.slice(end, at)}[${text.slice(at, at + length)} > ${replacements[0]}]`
        end = at + length
      }
      if (said + text.slice(end) !== row) wrong.push(`${kind}: ${row}, found ${said}${text.slice(end)}`)
    }
  }
  assert.deepEqual(wrong, [])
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
test('good sentences that look like them are left alone', () => {
  const found = GOOD.trim().split('\n').flatMap(line => speaker.check(line.trim()).map(({ rule, at, length }) => `${rule}: ${line.trim().slice(Math.max(0, at - 20), at)}[${line.trim().slice(at, at + length)}]`))
  assert.deepEqual(found, [])
})
