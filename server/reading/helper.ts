import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { extname } from 'node:path';

export type Task =
  | { read: string }
  /** Draws a page, or a picture itself, as a JPEG of this width. */
  | { draw: string; page: number; width: number; to: string };
/** A drawing has no pages to tell. */
export type Done = { pages: string[] } | { failure: string };

// Each kind of file brings its library only when it comes.
const pdf = () => import('./pdf');
const office = () => import('./office');
const html = async (file: string) => [(await import('./html')).textOfHtml(readFileSync(file, 'utf8'))];

const READERS: Record<string, (file: string) => string[] | Promise<string[]>> = {
  '.pdf': async (file) => (await pdf()).readPdf(file),
  '.docx': async (file) => (await office()).readDocx(file),
  '.xlsx': async (file) => (await office()).readXlsx(file),
  '.pptx': async (file) => (await office()).readPptx(file),
  '.html': html,
  '.htm': html,
};

/** Any file that holds no zeros and reads as UTF-8 is a text, whatever its name. */
function plainText(file: string) {
  const bytes = readFileSync(file);
  return bytes.includes(0) ? [] : [new TextDecoder('utf-8', { fatal: true }).decode(bytes)];
}

async function work(task: Task) {
  if ('read' in task) return (READERS[extname(task.read)] ?? plainText)(task.read);
  const { draw, page, width, to } = task;
  const canvas =
    extname(draw) === '.pdf'
      ? await (await pdf()).drawPdfPage(draw, page, width)
      : await (await import('./picture')).drawPicture(draw, width);
  // Whoever finds the picture finds it whole.
  writeFileSync(`${to}.part`, await canvas.encode('jpeg', 80));
  renameSync(`${to}.part`, to);
  return [];
}

process.on('message', (task: Task) => {
  work(task).then(
    (pages) => process.send?.({ pages } satisfies Done),
    (error) => process.send?.({ failure: String(error) } satisfies Done),
  );
});
