// Reads a Hunspell dictionary the other way round: not whether a word is right, but which forms it knows.

/**
 * The stems with their flags, and every form the affix file makes of them, as written there. Stems and endings that
 * only serve inside compounds stay out.
 */
export function expanded(aff, dic) {
  const rules = new Map()
  const flagOf = name => aff.match(new RegExp(`^${name} (\\S)`, 'm'))?.[1]
  const hidden = ['ONLYINCOMPOUND', 'FORBIDDENWORD'].map(flagOf).filter(Boolean)
  const needsAffix = flagOf('NEEDAFFIX')
  for (const line of aff.split('\n')) {
    const [, kind, flag, cut, put, where] = line.match(/^([PS]FX) (\S)\s+(\S+)\s+(\S+)\s+(\S+)/) ?? []
    if (!where || put.includes('/')) continue
    if (!rules.has(flag)) rules.set(flag, [])
    rules.get(flag).push({ front: kind === 'PFX', cut: cut === '0' ? '' : cut, put: put === '0' ? '' : put, where: new RegExp(kind === 'PFX' ? `^${where}` : `${where}$`) })
  }

  const stems = new Map()
  const forms = new Set()
  /** The stem that a form was made of. */
  const origins = new Map()
  for (const line of dic.split('\n').slice(1)) {
    const [, word, flags = ''] = line.match(/^([^\s/#]+)(?:\/(\S+))?/) ?? []
    if (!word || hidden.some(flag => flags.includes(flag))) continue
    stems.set(word, (stems.get(word) ?? '') + flags)
    const ended = needsAffix && flags.includes(needsAffix) ? [] : [word]
    const fronts = []
    for (const flag of flags) {
      for (const rule of rules.get(flag) ?? []) {
        if (rule.front) { if (rule.where.test(word) && word.startsWith(rule.cut)) fronts.push(rule) }
        else if (rule.where.test(word) && word.endsWith(rule.cut)) ended.push(word.slice(0, word.length - rule.cut.length) + rule.put)
      }
    }
    for (const form of ended) {
      forms.add(form)
      if (form !== word) origins.set(form, word)
      for (const { cut, put } of fronts) if (!put.startsWith('-')) forms.add(put + form.slice(cut.length))
    }
  }
  return { stems, forms, origins }
}
