/** Gives a box these children and touches none that stands already: what the author has hold of stays in their hand. */
export function renew(box: Element, wanted: readonly Element[]): void {
  const kept = new Set(wanted)
  for (const child of [...box.children]) if (!kept.has(child)) child.remove()
  wanted.forEach((node, at) => { if (box.children[at] !== node) box.insertBefore(node, box.children[at] ?? null) })
}
