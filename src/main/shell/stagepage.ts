/*
 * Builds the whole stage document as one string, with its style, its script and its icon inside
 * it, so that nothing has to be fetched beside it. The body holds only two empty elements, the
 * tabs and the grip.
 */
import { scriptText } from './scripts'

/**
 * The stage's document. Its frames may come from this program's own hosts and from nowhere else. It is read from the
 * disk by a Chromium that starts with it: any other address would cost a second page and a second process first.
 */
export function stagePage(title: string, icon: Uint8Array, ground: string): string {
  // A title of "A & B" becomes "A &#38; B". Inside a title element only these two signs can start
  // an entity or a tag, so quotes may stay.
  const escaped = title.replace(/[&<]/g, sign => `&#${sign.charCodeAt(0)};`)
  // A kind of resource without an entry here falls back to 'none' and does not load, which is why
  // the icon travels as a data address.
  const policy = "default-src 'none'; script-src 'unsafe-inline'; style-src 'unsafe-inline'; img-src data: blob:; frame-src http://*.localhost"
  return `<!doctype html><html style="background:${ground}"><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${policy}">
<title>${escaped}</title><link rel="icon" href="data:image/png;base64,${Buffer.from(icon).toString('base64')}"><style>${STYLE}</style>
<body><div id="tabs"></div><div id="grip"></div><script>${scriptText('stage')}</script></body></html>`
}

/**
 * Edges are 6px thick and pushed out by 4px, so 4px lie outside the window and 2px inside. Edges,
 * grip and tabs share the highest z-index there is, to stay above the windows.
 */
const STYLE = `
:root { color-scheme: light dark }
body { margin: 0; position: fixed; inset: 0; overflow: hidden; font: 13px system-ui, sans-serif }
.window, .window > * { position: absolute }
.window > iframe { border: 0 }
.cover, .edge, #grip { background: #00000001 } /* the pointer passes through what paints nothing */
#grip { position: absolute; inset: 0; z-index: 2147483647; display: none }
.window.owned { box-shadow: 0 0 0 1px #0002, 0 12px 40px #0006 }
.edge { display: none; z-index: 2147483647 }
.sizable > .edge { display: block }
.edge.n, .edge.s { left: 0; right: 0; height: 6px; cursor: ns-resize }
.edge.w, .edge.e { top: 0; bottom: 0; width: 6px; cursor: ew-resize }
.edge.n { top: -4px } .edge.s { bottom: -4px } .edge.w { left: -4px } .edge.e { right: -4px }
.edge.nw, .edge.ne, .edge.sw, .edge.se { width: 12px; height: 12px }
.edge.nw { top: -4px; left: -4px; cursor: nwse-resize } .edge.se { bottom: -4px; right: -4px; cursor: nwse-resize }
.edge.ne { top: -4px; right: -4px; cursor: nesw-resize } .edge.sw { bottom: -4px; left: -4px; cursor: nesw-resize }
#tabs { position: absolute; right: 12px; top: 0; z-index: 2147483647; display: flex; gap: 6px }
#tabs > button { max-width: 220px; padding: 6px 14px; border: 1px solid #0003; border-top: 0; border-radius: 0 0 6px 6px; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; font: inherit }
`
