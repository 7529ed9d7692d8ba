/*
 * Turns the Markdown headings of a mind map into a PDF, OPML or XMind file. The text is parsed
 * into a tree first; the chosen format then gives the content type and the writer, whose text or
 * bytes end up in one buffer. OPML and XMind are written by walking down the tree, and take the
 * title of the map besides; the PDF is drawn from the tree alone.
 */
import { strToU8, zipSync } from 'fflate';
import { type MindmapNode, parseMarkdownHeadingsToMindmapTree } from '@/lib/mindmap/tree';
import { refuse } from '../refusal';
import type { SentFile } from '../route';
import { drawMindmap } from './drawn-mindmap';
import { fileName } from './print';

const FORMATS = {
  pdf: { type: 'application/pdf', write: (_, tree) => drawMindmap(tree) },
  opml: { type: 'text/x-opml; charset=utf-8', write: writeOpml },
  xmind: { type: 'application/vnd.xmind.workbook', write: writeXmind },
} satisfies Record<string, { type: string; write: Writer }>;
type Writer = (title: string, tree: MindmapNode) => Promise<Uint8Array> | Uint8Array | string;
export type MindmapFormat = keyof typeof FORMATS;

/** A mind map as a file to print, or to go on with elsewhere. */
export async function printMindmap(title: string, text: string, format: MindmapFormat): Promise<SentFile> {
  const tree = parseMarkdownHeadingsToMindmapTree(text) ?? refuse(400, '当前脑图没有可导出的节点');
  const { type, write }: { type: string; write: Writer } = FORMATS[format];
  // Awaiting suits writers with and without a promise. A string is encoded as UTF-8 here, as the
  // head of the OPML declares.
  return { name: fileName(title, format), type, bytes: Buffer.from(await write(title, tree)) };
}

/**
 * All are replaced in a single pass, so the `&` of a new `&lt;` is not escaped again.
 */
const MARKS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/** What no XML may hold is left out. */
const asXml = (text: string) =>
  text
    .replace(/[^\t\n\r\u{20}-\u{d7ff}\u{e000}-\u{fffd}\u{10000}-\u{10ffff}]/gu, '')
    .replace(/[&<>"]/g, (mark) => MARKS[mark] ?? '');

function writeOpml(title: string, tree: MindmapNode) {
  const lines: string[] = [];
  // This `title` is the node's and hides that of the map, which goes into the head only.
  const write = ({ title, children }: MindmapNode, indent: string) => {
    const begin = `${indent}<outline text="${asXml(title)}"`;
    if (!children.length) return lines.push(`${begin}/>`);
    lines.push(`${begin}>`);
    for (const child of children) write(child, `${indent}  `);
    return lines.push(`${indent}</outline>`);
  };
  write(tree, '    ');
  return `<?xml version="1.0" encoding="UTF-8"?>
<opml version="2.0">
  <head>
    <title>${asXml(title)}</title>
  </head>
  <body>
${lines.join('\n')}
  </body>
</opml>
`;
}

type Topic = { id: string; class: 'topic'; title: string; children?: { attached: Topic[] } };

function writeXmind(title: string, tree: MindmapNode) {
  // An id is the path from the root, such as `r.1.0` for the first child of the second branch, so
  // no two topics share one. A leaf spreads 0, which adds no `children` at all.
  const topicOf = ({ title, children }: MindmapNode, id: string): Topic => ({
    id,
    class: 'topic',
    title,
    ...(children.length && {
      children: { attached: children.map((child, place) => topicOf(child, `${id}.${place}`)) },
    }),
  });
  const rootTopic = { ...topicOf(tree, 'r'), structureClass: 'org.xmind.ui.logic.right' };
  const parts = {
    'content.json': [{ id: 'sheet', class: 'sheet', title, rootTopic }],
    'metadata.json': { creator: { name: '翎学', version: '1' } },
    'manifest.json': { 'file-entries': { 'content.json': {}, 'metadata.json': {} } },
  };
  return zipSync(
    Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, strToU8(JSON.stringify(part))])),
  );
}
