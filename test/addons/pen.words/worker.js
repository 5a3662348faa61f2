const { files, net, log } = addon
const LIST = 'words.txt'
const fillers = async () => wordsIn(await files.read(LIST, 'text') ?? '')
const wordsIn = text => text.toLowerCase().match(/\p{L}+/gu) ?? []

/** The words of a text that stand out by how often they come, the most frequent first. */
addon.serve('frequent', text => {
  const counts = new Map()
  for (const word of wordsIn(text)) if (word.length > 3) counts.set(word, (counts.get(word) ?? 0) + 1)
  return [...counts].filter(([, count]) => count > 2).sort((a, b) => b[1] - a[1]).slice(0, 5).map(([word]) => word)
})

/** Fetches the list again where the site has a newer one, and gives a slow one up. */
addon.serve('renew', async site => {
  const { body } = await net.fetch(`${site}/version`, { as: 'text' })
  log.debug('the site has the list', body)
  if (await files.read('version', 'text') === body) return false
  const late = setTimeout(() => { log.warn('the list took too long'); void net.stopDownload(LIST) }, 60_000)
  await net.download(`${site}/${LIST}`, LIST).finally(() => clearTimeout(late))
  for (const { name } of await files.list()) if (name.endsWith('.old')) await files.remove(name)
  await files.write('version', body)
  log.info('the word list is now', body)
  return true
})

addon.writing.checks.add({
  id: 'filler', label: { de: 'Füllwörter', en: 'Filler words' },
  async check({ text }) {
    const known = new Set(await fillers())
    return [...text.matchAll(/\p{L}+/gu)].filter(([word]) => known.has(word.toLowerCase())).map(({ 0: word, index }) => ({
      from: index, to: index + word.length, take: '', message: { de: `„${word}“ sagt hier nichts.`, en: `“${word}” says nothing here.` },
    }))
  },
}).catch(fault => log.error(fault))

addon.provide('fillers', fillers)
