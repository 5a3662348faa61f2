// Prints how many times as long as Chromium takes to print the sheets of a novel of 100,000 words it takes to make a PDF of it,
// from its author's choice of a place for it to the file: `export-pdf <factor> times`.
import { figure, median } from '../../test/kit/figure'
import { timedPress } from './export/press'
import { novel } from './export/written'

const { root, dir } = novel()
const press = await timedPress(root)
const factors: number[] = []
for (let round = 0; round < 7; round++) {
  const { whole, printing } = await press.make(dir)
  factors.push(whole / printing)
}
figure('export-pdf', median(factors), 'times')
await press.end()
process.exit()
