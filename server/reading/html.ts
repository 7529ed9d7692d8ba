import { Parser } from 'htmlparser2';

const UNREAD = ['script', 'style', 'head', 'template'];
const BREAKS = /^(p|div|br|li|tr|h[1-6]|ul|ol|table|section|article|blockquote|pre)$/;
const CELL = /^t[dh]$/;

/** The words of a page, a line for each paragraph, with headings and lists marked as in Markdown. */
export function textOfHtml(html: string) {
  let text = '';
  let unread = 0;
  let cells = 0;
  /** How far each list is that stands open; null for one without numbers. */
  const lists: (number | null)[] = [];
  const mark = () => {
    const place = lists.pop() ?? null;
    lists.push(place && place + 1);
    return place ? `${place}. ` : '- ';
  };
  const parser = new Parser({
    onopentag(name) {
      if (UNREAD.includes(name)) unread++;
      if (BREAKS.test(name)) text += cells ? ' ' : '\n';
      if (CELL.test(name)) cells++;
      if (/^h[1-6]$/.test(name)) text += `${'#'.repeat(Number(name[1]))} `;
      if (name === 'ol' || name === 'ul') lists.push(name === 'ol' ? 1 : null);
      if (name === 'li') text += mark();
    },
    ontext(words) {
      if (!unread) text += words.replace(/\s+/g, ' ');
    },
    onclosetag(name) {
      if (UNREAD.includes(name)) unread--;
      if (name === 'ol' || name === 'ul') lists.pop();
      if (CELL.test(name)) cells--;
      if (CELL.test(name)) text += '\t';
      else if (BREAKS.test(name)) text += cells ? ' ' : '\n';
    },
  });
  parser.end(html);
  const lines = text.split('\n').map((line) =>
    line
      .split('\t')
      .map((cell) => cell.trim())
      .join('\t')
      .trim(),
  );
  return lines.filter((line) => line && !/^(#+|-|\d+\.)$/.test(line)).join('\n');
}
