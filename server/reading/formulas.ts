import { strFromU8, strToU8, type Unzipped } from 'fflate';
import { DomUtils, parseDocument } from 'htmlparser2';
import { lowered, raised } from './characters';

export type Node = ReturnType<typeof parseDocument>['children'][number];
type Element = ReturnType<typeof DomUtils.getElementsByTagName>[number];
export const isElement = (node: Node): node is Element => 'attribs' in node;

const END = '</m:oMath>';

/** Makes the formulas in the parts of a Word document words in their lines: what reads it knows no others. */
export function writeFormulas(parts: Unzipped) {
  for (const [name, part] of Object.entries(parts))
    if (Buffer.from(part.buffer, part.byteOffset, part.length).includes(END))
      parts[name] = strToU8(withoutFormulas(strFromU8(part).split(END)));
}

/** Each piece but the last ends in a formula. */
function withoutFormulas(pieces: string[]) {
  const [last = '', ...others] = pieces.toReversed();
  const told = others.toReversed().map((piece) => {
    const begin = piece.search(/<m:oMath[ >]/);
    const formula = parseDocument(piece.slice(begin), { xmlMode: true });
    return `${piece.slice(0, begin)}${runOf(formulaIn(formula.children))}`;
  });
  return [...told, last].join('').replace(/<\/?m:oMathPara[^<>]*>/g, '');
}

/** Words of a paragraph. */
export const runOf = (text: string) =>
  `<w:r><w:t xml:space="preserve">${text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</w:t></w:r>`;

/** What needs no brackets beside a sign. */
const SINGLE = /^(?:\p{L}|[\d.]+)$/u;
const closed = (text: string) => (SINGLE.test(text) ? text : `(${text})`);
const below = (text: string) => moved(text, lowered(text), '_');
const above = (text: string) => moved(text, raised(text, ''), '^');
const moved = (text: string, signs: string, mark: string) =>
  signs === text ? text && mark + closed(text) : signs;

/** A formula as it is typed in a line: "(a+b)/2", "x²", "√(x+1)", "∑_(i=1)^n i". */
export function formulaIn(nodes: Node[]): string {
  return nodes.map(textOf).join('');
}

function textOf(node: Node): string {
  // An empty place holds a space without width.
  if (!isElement(node)) return DomUtils.textContent(node).replaceAll('\u200b', '');
  const { name, children } = node;
  const all = (part: string) =>
    children.flatMap((child) => (isElement(child) && child.name === part ? formulaIn(child.children) : []));
  const part = (name: string) => all(name).join('');
  /** A sign that stands among the formula's settings. */
  const sign = (name: string, usual: string) => {
    const settings = children.filter((child) => isElement(child) && child.name === `${node.name}Pr`);
    return DomUtils.getElementsByTagName(name, settings)[0]?.attribs['m:val'] ?? usual;
  };
  const body = () => part('m:e');
  switch (name) {
    case 'm:f':
      return `${closed(part('m:num'))}/${closed(part('m:den'))}`;
    case 'm:sSup':
    case 'm:sSub':
    case 'm:sSubSup':
      return body() + below(part('m:sub')) + above(part('m:sup'));
    case 'm:rad':
      return `${above(part('m:deg'))}√${closed(body())}`;
    case 'm:nary':
      return `${sign('m:chr', '∫')}${below(part('m:sub'))}${above(part('m:sup'))} ${body()}`;
    case 'm:d':
      return sign('m:begChr', '(') + all('m:e').join(sign('m:sepChr', '|')) + sign('m:endChr', ')');
    case 'm:func':
      return `${part('m:fName')} ${body()}`;
    case 'm:limLow':
      return body() + below(part('m:lim'));
    case 'm:m':
      return children.flatMap((row) => (isElement(row) && row.name === 'm:mr' ? textOf(row) : [])).join('; ');
    case 'm:mr':
      return all('m:e').join(', ');
    case 'm:eqArr':
      return all('m:e').join('; ');
    default:
      return formulaIn(children);
  }
}
