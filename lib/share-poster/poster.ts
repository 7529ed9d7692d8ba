import type { FontFamily } from '@/lib/drawing/fonts';
import { endsBefore } from '@/lib/drawing/line-breaks';

export const POSTER_W = 750;
export const POSTER_H = 1100;
export const MARGIN = 36;
const TEXT_WIDTH = POSTER_W - 2 * MARGIN;

export type SharePosterPayload = {
  kind: string;
  targetId: number | string;
  /** Facts for the server that the id alone doesn't tell. */
  extra?: Record<string, unknown>;
  /** Names where the share began. */
  sourceTag?: string;
  title: string;
  description?: string;
  /** One line of facts: "12 题". */
  meta?: string;
  authorName?: string;
  /** What is inside; the first four are shown. */
  items?: { title: string; hint?: string }[];
  /** What the reader is asked to do, in place of the kind's own words. */
  cta?: string;
};

/** What the reader is asked to do, by the kind of thing shared. */
export const KIND_META: { course: string; [kind: string]: string } = {
  course: '扫码 / 长按识别 · 开始学习',
  channel: '扫码 / 长按识别 · 订阅频道',
  bank: '扫码 / 长按识别 · 开始练习',
  node: '扫码 / 长按识别 · 查看小节',
  plan: '扫码 / 长按识别 · 查看计划',
  pdf: '扫码 / 长按识别 · 查看资料',
  folder: '扫码 / 长按识别 · 浏览资料',
  question_study: '扫码 / 长按识别 · 逐题精读',
};

const LOOKS = {
  title: { family: 'MindNotoBold', size: 36, color: '#0F172A' },
  fact: { family: 'MindNotoMedium', size: 22, color: '#94A3B8' },
  description: { family: 'MindNotoMedium', size: 22, color: '#475569' },
  contains: { family: 'MindNotoSemiBold', size: 20, color: '#94A3B8' },
  number: { family: 'MindNotoBold', size: 18, color: '#FFFFFF' },
  item: { family: 'MindNotoMedium', size: 24, color: '#0F172A' },
  brand: { family: 'MindNotoBold', size: 24, color: '#0F172A' },
  cta: { family: 'MindNotoMedium', size: 20, color: '#64748B' },
} satisfies Record<string, { family: FontFamily; size: number; color: string }>;

/** A line of the poster; `y` is its baseline. */
export type PosterText = { text: string; x: number; y: number; look: (typeof LOOKS)[keyof typeof LOOKS] };

/** Every line of text, and the middles of the discs on which the items' numbers stand. */
export function layOut({ kind, title, meta, authorName, description, items = [], cta }: SharePosterPayload) {
  const texts: PosterText[] = [];
  const write = (look: keyof typeof LOOKS, text: string, y: number, x = MARGIN) =>
    texts.push({ text, x, y, look: LOOKS[look] });
  let top = 158;

  const titleLines = wrapText(title, LOOKS.title.size, TEXT_WIDTH, 3);
  for (const [place, line] of titleLines.entries()) write('title', line, top + 50 * (place + 1) - 14);
  top += 50 * titleLines.length + 14;
  if (meta) {
    write('fact', meta, top + 22);
    top += 36;
  }
  if (authorName) {
    write('fact', `by ${authorName}`, top + 22);
    top += 32;
  }
  const descriptionLines = wrapText(description, LOOKS.description.size, TEXT_WIDTH, 4);
  for (const [place, line] of descriptionLines.entries()) write('description', line, top + 32 * (place + 1));
  if (descriptionLines.length) top += 16 + 32 * descriptionLines.length;

  const shown = items.slice(0, 4);
  if (shown.length) write('contains', '包含内容', top + 28);
  const discs = shown.map((item, place) => {
    const y = top + 44 * (place + 1) + 22;
    const name = [...(item.title || '未命名')];
    write('number', String(place + 1), y - 1, 42);
    write('item', name.length > 28 ? `${name.slice(0, 27).join('')}…` : name.join(''), y, 74);
    if (item.hint) write('fact', item.hint, y, 634);
    return { cx: 48, cy: y - 6 };
  });

  write('brand', '翎学 Quorvel · 感兴趣就先学一课', 938, 204);
  write('cta', cta || (KIND_META[kind] ?? KIND_META.course), 976, 204);
  return { texts, discs };
}

/** Breaks a text by estimated widths, so that the layout needs no font; what doesn't fit ends in "…". */
export function wrapText(text: string | undefined, fontSize: number, maxWidth: number, maxLines: number) {
  const lines: string[] = [];
  let [line, width] = ['', 0];
  let isCut = false;
  for (const character of text?.replace(/\s/g, ' ') ?? '') {
    const next = (character <= '\u00ff' ? 0.55 : 0.95) * fontSize;
    if (endsBefore(character, width, next, maxWidth)) {
      lines.push(line);
      [line, width] = ['', 0];
      isCut = lines.length === maxLines;
      if (isCut) break;
    }
    line += character;
    width += next;
  }
  if (line) lines.push(line);
  if (isCut) {
    const most = Math.floor(maxWidth / (0.95 * fontSize)) - 1;
    lines.push(`${[...(lines.pop() ?? '')].slice(0, most).join('')}…`);
  }
  return lines;
}
