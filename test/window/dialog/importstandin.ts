// What the import dialog asks beside every other: the faces there are, and which beginnings a rule finds. An answer comes
// the later, the larger the size it is asked for.
import './standin'

const { api, told } = globalThis as any
const look = (size: number) => ({ size, face: 'Lora', b: true, i: false, u: false })
Object.assign(api, {
  fonts: { list: async () => [], entries: async () => [{ id: 'lora', face: "'Lora', serif" }] },
  import: {
    async outline(path: string, rule: { size: number | null }) {
      told.push(['outline', path, rule])
      await new Promise(done => setTimeout(done, rule.size ?? 0))
      const outline = rule.size ? [{ at: 2, level: 1, title: `From ${rule.size}`, look: look(rule.size), numbered: true, numberLook: look(30) }, { at: 9, level: 1, title: 'Last', look: null }] : []
      return { outline, levels: outline.length ? [1] : [], numbered: outline.length > 0 }
    },
  },
})
