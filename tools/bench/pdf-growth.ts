// Prints how many times as long a PDF takes when the book has four times the sheets, from some 1,000 to some 4,000 of them:
// `pdf-growth <factor> times`. All that is above 4 grows faster than the book.
import { figure } from '../../test/kit/figure'
import { timedPress } from './export/press'
import { layNovel, novel } from './export/written'

const { root, dir, project } = novel(3)
const press = await timedPress(root)
const few = await press.make(dir)
const many = await press.make(layNovel(project, 'Saga', 12))
figure('pdf-growth', many.whole / few.whole * 4 / (many.sheets / few.sheets), 'times')
await press.end()
process.exit()
