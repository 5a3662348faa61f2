// Which German words are written for one another: those that sound alike, and those that one slip on the keyboard parts.

/** Not told by a single slip. */
const HEARD = `
  als/wie wie/als den/denn denn/wenn wen/wenn dann/denn seid/seit viel/fiel vielen/fielen war/wahr waren/wahren wider/wieder
  man/Mann tot/Tod tote/Tode weg/Weg fast/fasst hast/hasst hat/hatte ist/isst ist/sind bist/ist bin/ist habe/hat habe/haben hat/haben
  holen/hohlen fällt/Feld fällt/Welt mehr/Meer lehren/leeren leer/lehr ihr/wir ihm/ihnen ihn/ihnen mich/sich dich/sich dich/mich
  sie/ihr sie/ihnen Sie/Ihnen dir/mir uns/und uns/euch er/sie es/er er/ihn er/ihm ich/mich ich/mir du/dir du/dich wir/uns wer/wen wer/wem
  war/waren wurde/wurden hatte/hatten wird/werden kann/können will/wollen muss/müssen soll/sollen sollte/sollten konnte/konnten
  wollte/wollten musste/mussten ging/gingen kam/kamen stand/standen saß/saßen lag/lagen sah/sahen gab/gaben ließ/ließen blieb/blieben
  lies/ließ reist/reißt weis/weiß weist/weißt lasst/last stadt/statt Stadt/statt Rat/Rad Seite/Saite Lid/Lied Miene/Mine
  bot/Boot paar/Paar gar/ganz schon/schön noch/nach nach/noch nicht/nichts nie/nur nun/nur mal/Mal kein/klein keine/kleine
  einen/einem einem/einen einer/eine einer/einem eines/eins das/des das/dass der/die die/der die/den die/das der/das der/den der/dem
  seinen/seinem seiner/seinem ihren/ihrem meinen/meinem deinen/deinem unseren/unserem diesen/diesem jeden/jedem keinen/keinem
  zum/zur im/in im/am ins/im ans/am beim/bei vom/von zu/so zu/zum in/ins an/ans bei/beim von/vom
  wollen/sollen würde/wurde würden/wurden könnte/konnte könnten/konnten müsste/musste hätte/hatte hätten/hatten wäre/war wären/waren
  kann/kannst hat/hast wirst/wird willst/will musst/muss soll/sollst gehe/geht gehen/geht komme/kommt kommen/kommt weiß/weißt
  im/ihn ihr/ich auf/aus an/in du/zu sein/seinen mein/meinen dein/deinen ein/einen kein/keinen das/den unter/unten kaum/kam als/also sind/sein auch/auf
  lässt/lassen liest/ließt fährt/fahrt trägt/tragt hält/halt hält/haltet schläft/schlaft
`

/** What is written for what every day. These may be doubted more easily than all others. */
const EVERYDAY = new Set(`
  fiel>viel viel>fiel Mann>man den>denn denn>den wen>wenn wenn>wen im>ihm ihm>im im>ihn in>ihn ihn>in in>im im>in uns>und und>uns er>der der>er nichts>nicht
  nicht>nichts mit>mir mir>mit mich>mir mir>mich dir>dich dich>dir ihn>ihm ihm>ihn den>dem dem>den ein>eine eine>ein schon>schön schön>schon noch>nach nach>noch
  das>dass dass>das hat>hast hast>hat hat>habe war>waren waren>war wahr>war war>wahr Tod>tot tot>Tod seit>seid seid>seit ihr>ich ihr>ihre sein>seine ein>einen
  einen>einem einem>einen wie>wir wir>wie dir>die die>dir sie>die es>er er>es bis>bist bist>bis zu>zur zur>zu so>zu ich>sich sich>ich eine>einen das>der die>der
  Meer>mehr an>am am>an gute>gut gut>gute kann>können können>kann ist>sind dein>deinen sein>seinen
`.trim().split(/\s+/))

/** These fit in each other's place too often to be told apart. */
const NEVER = new Set('du>zu seid>seit Meer>mehr fort>dort etwa>etwas alt>kalt gegen>gehen gut>gute lasst>lässt unsre>unsere'.split(' '))

/** What lies side by side on a German keyboard. */
const ROWS = ['qwertzuiopü', 'asdfghjklöä', 'yxcvbnm']
const beside = (one, other) => ROWS.some((row, no) => {
  const at = row.indexOf(one)
  if (at < 0) return false
  return [row[at - 1], row[at + 1], ROWS[no + 1]?.[at], ROWS[no + 1]?.[at - 1], ROWS[no - 1]?.[at], ROWS[no - 1]?.[at + 1]].includes(other)
})
/** Letters that stand for one another in the ear or in haste. */
const LIKE = new Set('dt td gk kg bp pb vf fv eä äe iü üi uü üu oö öo aä äa mn nm sß ßs sz zs'.split(' '))

/** Whether a single slip makes one word of the other. */
function slips(one, other) {
  if (one.length > other.length) return slips(other, one)
  let at = 0
  while (at < one.length && one[at] === other[at]) at++
  if (one.length < other.length) return other.length === one.length + 1 && one.slice(at) === other.slice(at + 1)
  if (one.slice(at + 1) === other.slice(at + 1)) return beside(one[at], other[at]) || LIKE.has(one[at] + other[at])
  return one[at] === other[at + 1] && one[at + 1] === other[at] && one.slice(at + 2) === other.slice(at + 2)
}

/** How a word sounds, roughly: "hohlen" as "holen", "Tod" as "tot". */
const sound = word => word.toLowerCase().replace(/ph|v/g, 'f').replace(/ß/g, 's').replace(/dt/g, 't').replace(/ck/g, 'k').replace(/tz/g, 'z').replace(/äu/g, 'eu').replace(/ai/g, 'ei').replace(/ä/g, 'e')
  .replace(/([aeiouöü])h(?![aeiouäöü])/g, '$1').replace(/ie/g, 'i').replace(/(\p{L})\1/gu, '$1').replace(/d$/, 't').replace(/g$/, 'k').replace(/b$/, 'p')

const LETTERS = 'abcdefghijklmnopqrstuvwxyzäöüß'.split('')
/** Every row of letters that one slip makes of a word. */
function slipsOf(word) {
  const made = new Set()
  for (let at = 0; at <= word.length; at++) {
    const [front, back] = [word.slice(0, at), word.slice(at)]
    if (back) made.add(front + back.slice(1))
    for (const letter of LETTERS) {
      // One letter more is a neighbour of those beside it, or one of them twice.
      if ([word[at - 1], word[at]].some(near => near === letter || beside(near ?? ' ', letter))) made.add(front + letter + back)
      if (back && (beside(back[0], letter) || LIKE.has(back[0] + letter))) made.add(front + letter + back.slice(1))
    }
    if (back.length > 1) made.add(front + back[1] + back[0] + back.slice(2))
  }
  return made
}

/** A word that is rarer in all texts is one of the strangers that common ones are mistyped as. */
const COMMON = 120
/** Only what is written this often is mistyped as another common word often enough. */
const OFTEN = 900
const GROUPED = 300

/**
 * What is written for what, out of `often`, how often each word is written, and of what a dictionary `has`: pairs of common
 * words, and for each common word the rare ones that stand for it, parted by blanks.
 */
export function pairsOf(often, has) {
  const count = word => often.get(word) ?? 0
  // A capital that most of them lack is owed to the sentence's beginning.
  const opened = word => /^\p{Lu}/u.test(word) && count(word.toLowerCase()) > count(word) / 2
  const words = [...often.keys()].filter(word => has(word) && count(word) >= COMMON && /^\p{L}\p{Ll}+$/u.test(word) && !opened(word))
  const pairs = new Map()
  const put = (one, other, forth, back) => {
    if (pairs.has(`${other}/${one}`)) return
    const held = pairs.get(`${one}/${other}`) ?? { words: [one, other], ways: [false, false] }
    pairs.set(`${one}/${other}`, { words: held.words, ways: [held.ways[0] || forth, held.ways[1] || back] })
  }
  for (const pair of HEARD.trim().split(/\s+/)) { const [one, other] = pair.split('/'); if (count(one) >= 40 && count(other) >= 40) put(one, other, true, true) }
  for (const [no, one] of words.entries()) for (const other of words.slice(no + 1)) {
    if (Math.max(count(one), count(other)) < OFTEN || Math.abs(one.length - other.length) > 1 || /\p{Lu}/u.test(one + other) || !slips(one, other)) continue
    put(one, other, count(other) >= OFTEN, count(one) >= OFTEN)
  }
  const heard = new Map()
  for (const word of often.keys()) if (has(word)) { const key = sound(word); const row = heard.get(key); if (row) row.push(word); else heard.set(key, [word]) }
  const groups = words.filter(word => count(word) >= GROUPED).flatMap(word => {
    const large = /^\p{Lu}/u.test(word)
    const made = [...slipsOf(word)].filter(slip => has(slip) && /^\p{Lu}/u.test(slip) === large)
    const strangers = [...new Set([...made, ...heard.get(sound(word)) ?? []])].filter(other => other !== word && other.length > 1 && !NEVER.has(`${other}>${word}`) && count(other) < COMMON && other.toLowerCase() !== word.toLowerCase())
    return strangers.length ? [{ words: [strangers.join(' '), word], ways: [true, false] }] : []
  })
  return [...pairs.values(), ...groups].map(pair => ({ ...pair, ways: pair.ways.map((way, no) => way && !NEVER.has(`${pair.words[no]}>${pair.words[1 - no]}`)), often: [0, 1].map(no => EVERYDAY.has(`${pair.words[no]}>${pair.words[1 - no]}`)) }))
}
