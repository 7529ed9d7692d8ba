/*
 * Builds a small Word document out of strings, lets `writeNumbers` change its parts in place, and
 * compares the bare text of the paragraphs with what a reader of the document would see. The
 * numbering covers headings that are counted through their styles, two lists that share one
 * definition, and a list with bullets.
 */
import { strFromU8, strToU8 } from 'fflate';
import { expect, test } from 'vitest';
import { writeNumbers } from './numbers-of-lists';

const level = (format: string, text: string, more = '') =>
  `<w:lvl><w:start w:val="1"/>${more}<w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/></w:lvl>`;
const HEADINGS = level('chineseCounting', '第%1章', '<w:pStyle w:val="H1"/>');
/**
 * Being legal, this level shows the chapter in digits: "1.1" and not "一.1".
 */
const SECTIONS = level('decimal', '%1.%2', '<w:isLgl/><w:pStyle w:val="H2"/>');
/**
 * Lists 2 and 3 count on the same definition. The override in list 3 is what makes its "题" start
 * at 1 again after the "2." of list 2.
 */
const NUMBERING = `<w:numbering>
  <w:abstractNum w:abstractNumId="0">${HEADINGS}${SECTIONS}</w:abstractNum>
  <w:abstractNum w:abstractNumId="1">${level('decimal', '%1.')}${level('upperLetter', '%2．')}</w:abstractNum>
  <w:abstractNum w:abstractNumId="2">${level('bullet', '•')}${level('decimal', '%2)')}</w:abstractNum>
  <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num><w:num w:numId="2"><w:abstractNumId w:val="1"/></w:num>
  <w:num w:numId="3"><w:abstractNumId w:val="1"/><w:lvlOverride w:ilvl="0"><w:startOverride w:val="1"/></w:lvlOverride></w:num>
  <w:num w:numId="4"><w:abstractNumId w:val="2"/></w:num></w:numbering>`;
/**
 * The styles name a list but no level, so the level has to be found through the `w:pStyle` in the
 * numbering.
 */
const STYLES = `<w:styles>${['H1', 'H2'].map((id) => `<w:style w:styleId="${id}"><w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr></w:style>`)}</w:styles>`;

const headed = (style: string, text: string) =>
  `<w:p><w:pPr><w:pStyle w:val="${style}"/></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`;
const listed = (list: number, depth: number, text: string) =>
  `<w:p><w:pPr><w:numPr><w:ilvl w:val="${depth}"/><w:numId w:val="${list}"/></w:numPr></w:pPr>${text && `<w:r><w:t>${text}</w:t></w:r>`}</w:p>`;

test('paragraphs begin with the numbers that their document counts', () => {
  // The listed paragraph without text must not use up a number, so the "题" after it is 2. "点" has
  // a bullet and "丙" lies below one, so both stay bare. The second H1 makes the sections begin
  // anew, at 2.1.
  const paragraphs = [
    headed('H1', '细胞'),
    headed('H2', '膜'),
    listed(2, 0, '题'),
    listed(2, 1, '甲'),
    listed(2, 1, '乙'),
    headed('H2', '核'),
    listed(2, 0, ''),
    listed(2, 0, '题'),
    listed(2, 1, '甲'),
    listed(3, 0, '题'),
    listed(4, 0, '点'),
    listed(4, 1, '丙'),
    headed('H1', '组织'),
    headed('H2', '器官'),
  ];
  const parts = {
    'word/numbering.xml': strToU8(NUMBERING),
    'word/styles.xml': strToU8(STYLES),
    'word/document.xml': strToU8(paragraphs.join('')),
  };
  writeNumbers(parts);
  const lines = strFromU8(parts['word/document.xml']).split('</w:p>');
  // Without its tags, what follows the last paragraph is empty, and `|| []` drops it.
  expect(lines.flatMap((line) => line.replace(/<[^>]*>/g, '') || [])).toEqual(
    '第一章 细胞,1.1 膜,1. 题,A．甲,B．乙,1.2 核,2. 题,A．甲,1. 题,点,丙,第二章 组织,2.1 器官'.split(','),
  );
});
