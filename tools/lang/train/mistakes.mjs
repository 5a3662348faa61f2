// Sentences with the mistakes that people make, so that the models read what was meant around them: the tag behind "its"
// must not depend on whether the author meant "it's".

/** What is written, `<`, and what was meant, with its tag where only that is confused. */
const CONFUSED = `its<it 's; it 's<its; your<you 're; you 're<your; your<you/PRP; you<your; their<they 're; there<they 're; their<there/EX; their<there/RB; there<their; they 're<their; they 're<there/EX
  whose<who 's; who 's<whose; then<than/IN; than<then/RB; to<too/RB; too<to; loose<lose; lose<loose/JJ; of<have/VB; of<'ve/VB; past<passed/VBD; past<passed/VBN; passed<past/IN; passed<past/NN; passed<past/JJ
  effect<affect/VB; effect<affect/VBP; affect<effect/NN; affects<effects/NNS; effects<affects/VBZ; effected<affected; advise<advice; advice<advise; quiet<quite; quite<quiet; accept<except; except<accept; were<where; where<were
  whether<weather; weather<whether; threw<through; through<threw; no<know; know<no; now<know; know<now; new<knew; knew<new; here<hear; hear<here; by<buy; buy<by; breath<breathe; breathe<breath/NN; choose<chose; chose<choose; lead<led
  lets<let 's; form<from; from<form; an<and; and<an; of<off; off<of; if<of; is<his; his<is; the<they; they<the; then<them; them<then; that<than; than<that/IN; as<has; has<as; or<are; are<our; our<are; witch<which; which<witch
  weak<week; week<weak; piece<peace; peace<piece; hole<whole; whole<hole; wear<where; right<write; write<right; practise<practice/NN; there<here; were<we 're; we 're<were; ill<I 'll; well<we 'll; id<I 'd; whom<who; who<whom; me<my; he<her; she<her`
  .split(/[;\n]/).map(row => row.trim()).filter(Boolean).map(row => {
    const [written, rest] = row.split('<')
    const [meant, tag] = rest.split('/')
    return { written: written.split(' '), meant: meant.split(' '), tag }
  })

/** How often a word stands for another one: at most this share of the places where it is right, and of those where the other is. */
const CONFUSIONS = 0.25
const REPLACED = 0.5
const MOST = 150
/** The share of verbs and nouns that stand in another of their forms. */
const FORMS = 0.02

/** Numbers that look thrown and come out the same each time. */
function dice(seed) {
  let state = seed
  return () => {
    state = Math.imul(state, 1103515245) + 12345 | 0
    return (state >>> 8) / 2 ** 24
  }
}

/** Copies of some of the sentences with mistakes in them. */
export function mistaken(sentences) {
  const thrown = dice(7)
  const rows = confusions(sentences)
  const forms = formsOf(sentences)
  return sentences.flatMap(sentence => {
    const copy = { words: [], tags: [], marks: [] }
    let changed = false
    for (let at = 0; at < sentence.words.length; at++) {
      const row = rows.get(sentence.words[at].toLowerCase())?.find(row => stands(row, sentence, at) && thrown() < row.chance)
      if (row) {
        confuse(copy, sentence, at, row)
        at += row.meant.length - 1
        changed = true
        continue
      }
      const others = thrown() < FORMS ? forms(sentence, at) : []
      const [form, tag] = others.length ? others[Math.floor(thrown() * others.length)] : [sentence.words[at], sentence.tags[at]]
      changed ||= others.length > 0
      copy.words.push(form)
      copy.tags.push(tag)
      copy.marks.push(sentence.marks[at])
    }
    return changed ? [whole(copy)] : []
  })
}

/** Whether what a row means stands at a place. */
const stands = ({ meant, tag }, { words, tags }, at) => (!tag || tag === tags[at]) && meant.every((part, no) => words[at + no]?.toLowerCase() === part)

/** By the first word meant, the rows with the chance that the mistake is made. */
function confusions(sentences) {
  const rows = new Map()
  for (const row of CONFUSED) {
    const first = row.meant[0].toLowerCase()
    rows.set(first, [...rows.get(first) ?? [], { ...row, meant: row.meant.map(word => word.toLowerCase()), right: 0, there: 0 }])
  }
  const all = [...rows.values()].flat()
  const written = new Map(all.map(({ written: [first] }) => [first, all.filter(row => row.written[0] === first)]))
  for (const sentence of sentences) sentence.words.forEach((word, at) => {
    const low = word.toLowerCase()
    for (const row of rows.get(low) ?? []) if (stands(row, sentence, at)) row.right++
    for (const row of written.get(low) ?? []) if (row.written.every((part, no) => sentence.words[at + no]?.toLowerCase() === part)) row.there++
  })
  for (const row of all) row.chance = Math.min(REPLACED, Math.max(10, Math.min(MOST, CONFUSIONS * row.there)) / row.right)
  return rows
}

/** Puts what is written in place of what is meant: the first word keeps its tag, a clitic that is too much goes on with it. */
function confuse(copy, { words, tags, marks }, at, { written }) {
  const large = words[at] !== words[at].toLowerCase() && words[at] !== 'I'
  written.forEach((word, no) => {
    copy.words.push(!no && large ? word[0].toUpperCase() + word.slice(1) : word)
    copy.tags.push(no ? 'POS' : tags[at])
    copy.marks.push(no ? marks[at].replace('B-', 'I-') : marks[at])
  })
}

/** A phrase whose beginning fell away begins where it goes on. */
function whole(copy) {
  copy.marks.forEach((mark, at) => { if (mark[0] === 'I' && copy.marks[at - 1]?.slice(1) !== mark.slice(1)) copy.marks[at] = `B${mark.slice(1)}` })
  return copy
}

/** The other forms of a verb or noun, as the sentences themselves have them. */
function formsOf(sentences) {
  const kindOf = tag => /^(VB|NNS?$)/.test(tag) ? tag.slice(0, 2) : null
  const table = new Map()
  for (const { words, tags, lemmas } of sentences) words.forEach((word, at) => {
    const kind = kindOf(tags[at])
    if (!kind || word !== word.toLowerCase() || word.startsWith("'")) return
    const key = `${kind} ${lemmas[at]}`
    const row = table.get(key) ?? table.set(key, new Map()).get(key)
    row.set(`${word} ${tags[at]}`, (row.get(`${word} ${tags[at]}`) ?? 0) + 1)
  })
  return ({ words, tags, lemmas }, at) => [...table.get(`${kindOf(tags[at])} ${lemmas[at]}`) ?? []].filter(([, count]) => count > 1).map(([pair]) => pair.split(' ')).filter(([form]) => form !== words[at])
}
