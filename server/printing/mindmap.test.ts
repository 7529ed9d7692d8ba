// @vitest-environment node
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import { parseDocument } from 'htmlparser2';
import { expect, test } from 'vitest';
import { readPdf } from '../reading/pdf';
import { testServer } from '../test';
import { printMindmap } from './mindmap';

/**
 * Holds the marks that XML must escape, and a control character that no XML may hold: the titles
 * read back from the outline lack it.
 */
const MAP = '# 力 & "运动"\n## a < b\u0001\n### 惯性\n## 动量';

test('an outline for other programs holds every node as it was written', async () => {
  const { name, bytes } = await printMindmap('物理/力学', MAP, 'opml');
  expect(name).toBe('物理 力学.opml');
  const titles: string[] = [];
  const read = (nodes: ReturnType<typeof parseDocument>['childNodes'], depth: number) => {
    // Blanks between tags are text nodes without `attribs`, so they are passed over.
    for (const node of nodes)
      if ('attribs' in node) {
        if (node.name === 'outline') titles.push(`${depth} ${node.attribs.text}`);
        read(node.childNodes, depth + 1);
      }
  };
  // The count starts at -2 because `opml` and `body` lie around the outermost outline, which thus
  // has depth 0.
  read(parseDocument(bytes.toString(), { xmlMode: true }).childNodes, -2);
  expect(titles).toEqual(['0 力 & "运动"', '1 a < b', '2 惯性', '1 动量']);
});

test('a workbook for other programs is a package with the tree', async () => {
  const { bytes } = await printMindmap('物理', MAP, 'xmind');
  // Without that entry the text would be empty, and `JSON.parse` would throw.
  const [sheet] = JSON.parse(Buffer.from(unzipSync(bytes)['content.json'] ?? []).toString());
  const [first, second] = sheet.rootTopic.children.attached;
  expect([sheet.title, sheet.rootTopic.title, first.children.attached[0].title, second.title]).toEqual([
    '物理',
    '力 & "运动"',
    '惯性',
    '动量',
  ]);
});

test('a page to print says all that the map says', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'map-'));
  const file = join(folder, 'map.pdf');
  // Signs that the Chinese face lacks, each in another one.
  const signs = ['H₂O', 'əˈbɪləti', 'x∈ℕ', '✗', '📌'];
  const map = [MAP, ...signs.map((sign) => `## ${sign}`)].join('\n');
  writeFileSync(file, (await printMindmap('物理', map, 'pdf')).bytes);
  // The words are read back from the finished PDF, so a sign that is drawn but can't be read as
  // itself fails here as well.
  const pages = await readPdf(file);
  rmSync(folder, { recursive: true });
  expect(pages).toHaveLength(1);
  for (const title of ['运动', 'a < b', '惯性', '动量', ...signs]) expect(pages[0]).toContain(title);
});

test('a long map is saved through the address, and leaves as a file for whoever can read it', async () => {
  const { signIn, contents } = await testServer();
  const [owner, stranger] = [await signIn(), await signIn()];
  const map = contents.add(
    { user_id: owner.user.id, folder_id: null },
    { title: '物理', content_format: 'mindmap', text: '没有标题' },
  );
  const take = ({ ask }: typeof owner, format: string) =>
    ask<string>(`GET /study/contents/${map.id}/export?format=${format}`);
  // The text has no heading, so no tree comes of it and the export is refused.
  expect((await take(owner, 'opml')).status).toBe(400);
  // Encoded, each Chinese character takes 9 characters of the address and each of these headings
  // 138, so that the 400 of them make 55,200.
  const text = `# 物理\n${'## 一切物体在没有受到外力作用时\n'.repeat(400)}`;
  await owner.ask(`PUT /study/contents/${map.id}?text_content=${encodeURIComponent(text)}`);
  // The root is called otherwise, so 400 matches mean that each heading arrived once and that the
  // long address was not cut.
  expect((await take(owner, 'opml')).body.match(/一切物体/g)).toHaveLength(400);
  expect((await take(owner, 'exe')).status).toBe(400);
  // The stranger is signed in, too: what is missing is the right to this map, and the answer is
  // 404 and not 403.
  expect((await take(stranger, 'opml')).status).toBe(404);
});
