/**
 * Shows a card for three seconds saying how many scenes are done, with the count handed over as
 * overlay data, and then closes itself.
 */
const { count } = addon.overlayData
const said = addon.lang === 'de' ? [`${count} Szenen`, 'Alle sind fertig.'] : [`${count} scenes`, 'Every one is done.']
const sheet = document.createElement('link')
Object.assign(sheet, { rel: 'stylesheet', href: 'overlay.css' })
document.head.append(sheet)
document.body.append(addon.views.card({ icon: 'celebration', name: said[0], note: said[1] }))
document.body.dataset.mode = addon.theme.mode
addon.log.info('celebrated', count)
setTimeout(addon.close, 3000)
