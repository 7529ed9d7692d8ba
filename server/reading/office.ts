import { readFileSync } from 'node:fs';
import { strFromU8, unzipSync } from 'fflate';
import { DomUtils, parseDocument } from 'htmlparser2';
import mammoth from 'mammoth';
import { withFormulas } from './formulas';
import { textOfHtml } from './html';
import { readWorkbook } from './sheets';

/** A sheet may hold a million rows; nobody studies them all. */
const MOST_ROWS = 5000;

export async function readDocx(file: string) {
  const withoutPictures = mammoth.images.imgElement(async () => ({ src: '' }));
  const document = { buffer: withFormulas(readFileSync(file)) };
  const { value } = await mammoth.convertToHtml(document, { convertImage: withoutPictures });
  return [textOfHtml(value)];
}

/** One page for each sheet, a line for each row. */
export const readXlsx = (file: string) =>
  readWorkbook(readFileSync(file), MOST_ROWS).map((rows) =>
    rows
      .map(({ cells }) =>
        cells
          .map((cell) => cell.trim())
          .filter(Boolean)
          .join('\t'),
      )
      .join('\n'),
  );

/** One page for each slide, in the order in which they are shown. */
export function readPptx(file: string) {
  const parts = unzipSync(readFileSync(file), {
    filter: ({ name }) => /^ppt\/(_rels\/|slides\/)?[^/]+$/.test(name),
  });
  const elementsOf = (part: string, tag: string) => {
    const xml = parseDocument(strFromU8(parts[part] ?? new Uint8Array()), { xmlMode: true });
    return DomUtils.getElementsByTagName(tag, xml);
  };
  const links = elementsOf('ppt/_rels/presentation.xml.rels', 'Relationship');
  const targets = new Map(links.map(({ attribs }) => [attribs.Id, attribs.Target]));
  return elementsOf('ppt/presentation.xml', 'p:sldId').map(({ attribs }) =>
    elementsOf(`ppt/${targets.get(attribs['r:id'])}`, 'p:sp')
      .flatMap(linesOfShape)
      .join('\n'),
  );
}

type Element = ReturnType<typeof DomUtils.getElementsByTagName>[number];

function linesOfShape(shape: Element) {
  const [place] = DomUtils.getElementsByTagName('p:ph', shape);
  const isTitle = /^(ctrT|t)itle$/.test(place?.attribs.type ?? '');
  const lines = DomUtils.getElementsByTagName('a:p', shape).map((line) => DomUtils.textContent(line).trim());
  return lines.filter(Boolean).map((line) => (isTitle ? `# ${line}` : line));
}
