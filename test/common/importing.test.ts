/*
 * Hands path lists to inBookOrder backwards and expects book order again: folders before file
 * names, 2 before 10 by value, prologue first, epilogue last.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { inBookOrder } from '../../src/common/importing'

test('documents stand in the order of the book, however they were picked', () => {
  for (const wanted of [
    ['/a/Kapitel 1.docx', '/a/Kapitel 2.docx', '/a/Kapitel 10.docx'],
    ['/a/Prolog.docx', '/a/1.docx', '/a/2.docx', '/a/Epilog – Ende.docx'],
    ['C:\\Teil 2\\Prolog.odt', 'C:\\Teil 2\\b.odt', 'C:\\Teil 10\\a.odt'],
  ]) assert.deepEqual(inBookOrder(wanted.toReversed()), wanted)
})
