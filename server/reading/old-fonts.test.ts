/*
 * Checks which characters of old formula fonts are replaced, with and without a list of what the
 * PDF tells; characters without a replacement stay as they are.
 */
import { expect, test } from 'vitest';
import { untoldBy } from './old-fonts';

test('an old font says for its characters what the document leaves out, and nothing else', () => {
  const written = (name: string, text: string, told: string[] = []) => {
    const signs = untoldBy(`ABCDEF+${name}`, { _map: told });
    return Array.from(text, (sign) => signs.get(sign) ?? sign).join('');
  };
  expect(written('CMSY10', '\0\x15j')).toBe('−≥|');
  expect(written('CMR10', '32{126')).toBe('32–126');
  expect(written('CMMI7', '\x0b')).toBe('α');
  // As code 106 is told to be "|", a "|" in the text is already the finished sign and must not
  // become "♣", which the table has at code 124.
  const bar = Object.assign(Array<string>(128), { 106: '|', 0: '−' });
  expect(written('CMSY10', '|−', bar)).toBe('|−');
  // The code of what has no name is taken for a sign, which no font for formulas holds.
  const guessed = Object.assign(Array<string>(128), { 54: '6', 55: '7', 96: '`' });
  // "7" is replaced where the font's table has no digits, but kept in CMMI10, which has them.
  expect([written('CMSY10', '7', guessed), written('CMMI10', '`7', guessed)]).toEqual(['↦', 'ℓ7']);
  expect(written('MSAM10', 'x6', guessed)).toBe('⌞⩽');
  expect(written('CMTT10', 'a{b}')).toBe('a{b}');
  expect(written('SimSun', 'j{')).toBe('j{');
});
