import { strToU8, zipSync } from 'fflate';
import { expect, test } from 'vitest';
import { readCsv, tableIn } from './csv';
import { readWorkbook } from './sheets';

const WORDS =
  '<si><t>章</t></si><si><r><t>动能</t></r><r><t>定理 E</t></r><r><rPr><vertAlign val="superscript"/></rPr><t>2+</t></r><rPh><t>どう</t></rPh></si>';
const STYLES = `<numFmts><numFmt numFmtId="164" formatCode="yyyy&quot;年&quot;m&quot;月&quot;"/>
    <numFmt numFmtId="165" formatCode="#,##0.0&quot;元&quot;;[Red]-0"/>
    <numFmt numFmtId="166" formatCode="上午/下午h:mm"/></numFmts>
  <cellStyleXfs><xf numFmtId="14"/></cellStyleXfs>
  <cellXfs><xf numFmtId="0"/><xf numFmtId="14"/><xf numFmtId="164"/><xf numFmtId="22"/><xf numFmtId="9"/><xf numFmtId="10"/><xf numFmtId="165"/>
    <xf numFmtId="28"/><xf numFmtId="12"/><xf numFmtId="11"/><xf numFmtId="21"/><xf numFmtId="166"/></cellXfs>`;
const ROWS = `<row r="2"><c r="A2" t="s"><v>0</v></c><c r="C2" t="s"><v>1</v></c></row>
  <row r="3"><c r="C3"><v>0.30000000000000004</v></c><c t="b"><v>1</v></c></row>
  <row r="4"><c r="B4" s="1"><v>46082</v></c><c s="2"><v>46082</v></c><c s="3"><v>46082.5</v></c></row>
  <row r="5"><c r="A5" s="1"/></row>
  <row r="6"><c s="4"><v>0.15</v></c><c s="5"><v>0.07</v></c><c s="6"><v>1234</v></c></row>
  <row r="7"><c s="7"><v>46296</v></c><c s="8"><v>0.5</v></c><c s="9"><v>300000000</v></c><c s="10"><v>0.375347222</v></c><c s="11"><v>0.75</v></c></row>
  <row><c t="inlineStr"><is><t>末</t></is></c><c t="str"><f>A1</f><v>果</v></c></row>`;

/** A workbook as one program or another writes it. */
const workbook = (named = (xml: string) => xml) =>
  zipSync(
    Object.fromEntries(
      Object.entries({
        'xl/workbook.xml':
          '<workbook><sheets><sheet name="公式" r:id="r2"/><sheet r:id="r1"/></sheets></workbook>',
        'xl/_rels/workbook.xml.rels':
          '<Rels><Relationship Id="r1" Target="/xl/worksheets/a.xml"/><Relationship Id="r2" Target="worksheets/b.xml"/></Rels>',
        'xl/sharedStrings.xml': `<sst>${WORDS}</sst>`,
        'xl/styles.xml': `<styleSheet>${STYLES}</styleSheet>`,
        'xl/worksheets/a.xml': '<worksheet><sheetData/></worksheet>',
        'xl/worksheets/b.xml': `<worksheet><sheetData>${ROWS}</sheetData><mergeCells><mergeCell ref="A2:A4"/></mergeCells></worksheet>`,
      }).map(([name, xml]) => [name, strToU8(named(xml))]),
    ),
  );

test.each([
  ['plain names', undefined],
  ['names with a prefix', (xml: string) => xml.replace(/<(\/?)(\w)/g, '<$1x:$2')],
])('a workbook with %s shows its cells as the learner sees them', (_, named) => {
  const [sheet, empty] = readWorkbook(workbook(named), 10);
  expect(sheet).toEqual({
    name: '公式',
    rows: [
      { number: 2, cells: ['章', '', '动能定理 E²⁺'] },
      { number: 3, cells: ['章', '', '0.3', 'TRUE'] },
      { number: 4, cells: ['章', '2026/3/1', '2026年3月', '2026/3/1 12:00'] },
      { number: 6, cells: ['15%', '7.00%', '1,234.0元'] },
      { number: 7, cells: ['10月1日', '1/2', '3.00E+08', '9:00:30', '下午6:00'] },
      { number: 8, cells: ['末', '果'] },
    ],
    pictures: [],
  });
  expect(empty?.rows).toEqual([]);
  expect(readWorkbook(workbook(named), 2)[0]?.rows).toHaveLength(2);
  const from1904 = workbook((xml) => xml.replace('<workbook>', '<workbook><workbookPr date1904="1"/>'));
  expect(readWorkbook(from1904, 3)[0]?.rows.at(-1)?.cells[1]).toBe('2030/3/2');
});

test.each([
  [
    'a formula',
    '<c r="B2" t="str"><f>_xlfn.DISPIMG("ID_7",1)</f><v>=DISPIMG("ID_7",1)</v></c>',
    {
      'xl/cellimages.xml': '<cellImages><cNvPr name="ID_7"/><a:blip r:embed="r1"/></cellImages>',
      'xl/_rels/cellimages.xml.rels': '<Relationship Id="r1" Target="media/a.png"/>',
    },
  ],
  [
    'a value that is none',
    '<c r="B2" t="e" vm="2"><v>#VALUE!</v></c>',
    {
      'xl/metadata.xml':
        '<m><rvb i="0"/><rvb i="1"/><bk><rc t="1" v="0"/></bk><bk><rc t="1" v="1"/></bk></m>',
      'xl/richData/rdrichvalue.xml': '<r><rv s="0"><v>1</v><v>5</v></rv><rv s="0"><v>0</v><v>5</v></rv></r>',
      'xl/richData/richValueRel.xml': '<r><rel r:id="r1"/><rel r:id="r2"/></r>',
      'xl/richData/_rels/richValueRel.xml.rels':
        '<r><Relationship Id="r1" Target="../media/a.png"/><Relationship Id="r2" Target="../media/b.png"/></r>',
    },
  ],
])('a picture that was put into a cell as %s is no text', (_, cell, more) => {
  const parts = {
    'xl/workbook.xml': '<workbook><sheets><sheet name="图" r:id="r1"/></sheets></workbook>',
    'xl/_rels/workbook.xml.rels': '<Relationship Id="r1" Target="worksheets/a.xml"/>',
    'xl/worksheets/a.xml': `<row r="2"><c r="A2" t="str"><v>题</v></c>${cell}</row>`,
    ...more,
  };
  const bytes = zipSync(Object.fromEntries(Object.entries(parts).map(([name, xml]) => [name, strToU8(xml)])));
  expect(readWorkbook(bytes, 10)).toEqual([
    {
      name: '图',
      rows: [{ number: 2, cells: ['题'] }],
      pictures: [{ row: 2, column: 2, part: 'xl/media/a.png' }],
    },
  ]);
});

test('a text of rows keeps commas, quotes and line ends within a cell', () => {
  expect(readCsv('甲,"乙,""丙""\n丁",5" 管\r\n,,\r\n戊,\n')).toEqual([
    { number: 1, cells: ['甲', '乙,"丙"\n丁', '5" 管'] },
    { number: 3, cells: ['戊', ''] },
  ]);
  // A quote that nothing closes stands for itself, however much follows it.
  const long = `"${'甲'.repeat(10_000_000)}`;
  expect(readCsv(`${long}\n乙`).map(({ cells }) => cells[0]?.length)).toEqual([long.length, 1]);
});

test('a text whose lines all have as many cells is a table, and sentences are none', () => {
  expect(tableIn('phrase,meaning,example\ncall off,取消,\nput off,推迟,"Put it off, please."')).toHaveLength(
    3,
  );
  expect(tableIn('First, read it, slowly.\nThen, close the book, and say it.\nDone.')).toBeUndefined();
});
