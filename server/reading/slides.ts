import { strFromU8, unzipSync } from 'fflate';
import { DomUtils, parseDocument } from 'htmlparser2';
import { lowered, raised } from './characters';
import { formulaIn, isElement, type Node } from './formulas';
import { textOfTable } from './table';

type Element = Extract<Node, { attribs: unknown }>;

/** What stands on every slide alike. */
const AROUND = ['sldNum', 'dt', 'ftr', 'hdr'];
/** The same once more, for programs that don't know what comes before it. */
const REPEATED = 'mc:Fallback';

/** One page for each slide, in the order in which they are shown. */
export function readSlides(bytes: Buffer) {
  const parts = unzipSync(bytes, {
    filter: ({ name }) => /^ppt\/(?:(?:slides\/)?(?:_rels\/)?|diagrams\/)[^/]+$/.test(name),
  });
  const open = (part: string) =>
    parseDocument(strFromU8(parts[part] ?? new Uint8Array()), { xmlMode: true }).children;
  /** Where the links of a part lead to, by their ids. */
  const linksOf = (part: string) => {
    const links = all('Relationship', open(part.replace(/[^/]+$/, '_rels/$&.rels')));
    return new Map(
      links.map(({ attribs }) => [attribs.Id, attribs.Target?.replace(/^(?:\/ppt\/|\.\.\/)?/, 'ppt/')]),
    );
  };
  const slides = linksOf('ppt/presentation.xml');
  return all('p:sldId', open('ppt/presentation.xml')).map(({ attribs }) => {
    const slide = slides.get(attribs['r:id']) ?? '';
    const links = linksOf(slide);
    /** The words of a drawn list lie in a part of their own. */
    const drawnIn = (frame: Element) =>
      all('dgm:relIds', [frame]).flatMap((drawing) =>
        all('dgm:t', open(links.get(drawing.attribs['r:dm']) ?? '')).flatMap(linesIn),
      );
    const lines = shapesIn(open(slide)).flatMap((shape) =>
      shape.name === 'p:sp' ? linesOfShape(shape) : [...tablesIn(shape), ...drawnIn(shape)],
    );
    return withTitle(lines).join('\n');
  });
}

const all = (tag: string, nodes: Node[]) => DomUtils.getElementsByTagName(tag, nodes);

const shapesIn = (nodes: Node[]): Element[] =>
  nodes.flatMap((node) => {
    if (!isElement(node) || node.name === REPEATED) return [];
    return ['p:sp', 'p:graphicFrame'].includes(node.name) ? node : shapesIn(node.children);
  });

/** Many slides have their title in a box like any other. */
const TITLE = /^(?!#)[^，。；：:]{2,24}$/;
const withTitle = ([first = '', ...others]: string[]) =>
  TITLE.test(first) && others.length > 1 && !others.some((line) => line.startsWith('# '))
    ? [`# ${first}`, ...others]
    : [first, ...others];

function linesOfShape(shape: Element) {
  const [place] = all('p:ph', [shape]);
  const kind = place?.attribs.type ?? '';
  if (AROUND.includes(kind)) return [];
  const lines = linesIn(shape);
  if (/^(?:ctrT|t)itle$/.test(kind)) return lines.map((line) => `# ${line}`);
  // What stands in the place for the words of a slide is a list.
  return place && kind !== 'subTitle' && lines.length > 1 ? lines.map((line) => `- ${line}`) : lines;
}

const linesIn = (element: Element) =>
  all('a:p', [element])
    .map((line) => wordsOf(line.children).trim())
    .filter(Boolean);

const tablesIn = (frame: Element) =>
  all('a:tbl', [frame]).map((table) =>
    textOfTable(all('a:tr', [table]).map((row) => all('a:tc', [row]).map((cell) => linesIn(cell).join(' ')))),
  );

function wordsOf(nodes: Node[]) {
  return nodes.reduce((before, node) => before + wordsIn(node, before), '');
}

function wordsIn(node: Node, before: string): string {
  if (!isElement(node) || node.name === REPEATED) return '';
  if (node.name === 'a:br') return ' ';
  if (node.name === 'm:oMath') return formulaIn(node.children);
  if (node.name !== 'a:r' && node.name !== 'a:fld') return wordsOf(node.children);
  const words = all('a:t', [node])
    .map((text) => DomUtils.textContent(text))
    .join('');
  const height = Number(all('a:rPr', [node])[0]?.attribs.baseline ?? 0);
  return height > 0 ? raised(words, before) : height < 0 ? lowered(words) : words;
}
