/*
 * Sets a list of correct German noun phrases one by one into the same sentence and demands that
 * the agreement rule objects to none of them. The list is one string, cut at slashes and at line
 * breaks with their indentation, so a phrase may hold blanks but no slash.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { load } from '../../../../src/main/language/speakers'
import { tagged } from '../../../../src/main/language/grammar/own'
import { isFault } from '../../../../src/main/language/packagefile'

/** Good phrases of common nouns. One that is found as a mistake lacks a reading in the German package. */
const GOOD = `
  den Freitag/am Ende des Freitags/den Montag/das Eichhörnchen/dem Eichhörnchen/das Gemüt/ein sonniges Gemüt/die Spitze/der scharfen Spitze/einer Spitze
  des Tests/den Test/der Ekel/den Ekel/das Püree/die Dinosaurier/den Dinosauriern/die Spanier/die Moslems/die Eskimos/die E-Mails/diese Patches/die Clients
  den Helden/eines Helden/dem Nachbarn/des Nachbarn/einen Riesen/dem Typen/einen Typen/den Vorfahren/der Tor/einen Toren/die Stirn/die dumme Stirne
  der Service/die Spezies/die Partikel/die Rasterlinien/die Attribute/diese Skripte/das Militär/die Großmut/das Klima/des Klimas/den Mast/dem Mast
  einer andern Welt/einem andern Ort/keine andern Wege/einige andere Wege/in den höchsten Tönen/der allerhöchsten Töne/die Leiden/den Leiden/die Vermögen
  den Charme/dem Bann/die Eltern/der Eltern/einen Kaugummi/die Lehrer/den Lehrern/das Mädchen/die Mädchen/dem Mädchen/ein kleiner Junge/dem kleinen Jungen
  einen Kuchen/den Knochen/einen Drachen/viele Zwecke/das Tastenkürzel/des Bankomaten/die mit ihr verbundenen Orte/die Farbdichte
`.trim().split(/[/\n]\s*/)

test('common nouns agree with their articles', () => {
  const speaker = load('de-DE')
  // `load` answers with a speaker or with a fault. The assertion stops at a fault and lets the
  // compiler treat the rest as a speaker.
  assert.ok(!isFault(speaker))
  // The frame does not fit each phrase as a sentence, "des Tests" is no object of "sah". That does
  // no harm, because findings of other rules are ignored and agreement is judged within the
  // phrase. Phrases that fail are collected, so one run names them together.
  const wrong = GOOD.filter(phrase => tagged(`Gestern sah man dort ${phrase} wieder.`, 'de-DE', speaker).some(({ rule }) => rule === 'DE_AGREEMENT'))
  assert.deepEqual(wrong, [])
})
