import { autotype, typeset, type Aids } from '../../common/editor'

/** Quotation marks and dashes are set in a field as in the text. The browser's own undo of the field gives back what was typed. */
export function setsMarks(field: HTMLInputElement | HTMLTextAreaElement, aids: () => Aids): void {
  const ahead = () => field.value.slice(0, field.selectionStart ?? 0)
  const toEnd = () => field.setSelectionRange(field.selectionEnd, field.selectionEnd)
  /** Whether the program writes: what it has set is not looked at again. */
  let setting = false
  const write = (text: string) => {
    setting = true
    document.execCommand('insertText', false, text)
    setting = false
    // What stays selected goes with the next letter.
    toEnd()
  }
  /** Enter ends a word as a blank does. */
  const set = (end = '') => {
    const text = ahead()
    const found = autotype({ blocks: [{ runs: [{ t: text + end }] }], notes: [], textures: [], footnotes: [] }, [0, text.length + end.length], aids())
    if (!found) return
    field.setSelectionRange(found.from[1], text.length)
    write(found.text + text.slice(found.to[1]))
  }
  field.addEventListener('beforeinput', event => {
    const { inputType, data } = event as InputEvent
    const words = inputType === 'insertFromPaste' && data ? typeset(data, ahead(), aids()) : data
    if (words === data || !words) return
    event.preventDefault()
    write(words)
  })
  field.addEventListener('input', event => {
    // A page that writes a value itself says so without a type.
    const { inputType = '' } = event as Partial<InputEvent>
    // The browser selects what its undo has brought back.
    if (inputType.startsWith('history')) toEnd()
    else if (inputType === 'insertText' && !setting) set()
  })
  field.addEventListener('keydown', event => { if ((event as KeyboardEvent).key === 'Enter' && !(event as KeyboardEvent).isComposing) set('\n') }, true)
  // A dead key writes its mark in its own way.
  field.addEventListener('compositionend', () => { setTimeout(() => { if (field.isConnected) set() }) })
}
