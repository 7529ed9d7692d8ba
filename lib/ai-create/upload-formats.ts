import { formatOf } from '@/lib/library/formats';
import type { UploadTab } from './upload-tabs';

type Badge = { label: string; color: string; fill: string };

const GREEN = { color: '#1D7A45', fill: '#E4F4EC' };
const GREY = { color: '#6B7280', fill: '#F3F4F6' };

/** For what takes a link, too. */
export const LINK_BADGE: Badge = { label: '链接', color: '#2B5EE8', fill: '#E8EEFB' };

/** The formats of files that can be picked, by the names that the server gives them. */
export const UPLOAD_FORMAT_BADGES: Record<string, Badge> = {
  pdf: { label: 'PDF', color: '#D94032', fill: '#FCECEA' },
  word: { label: '文档', color: '#B45309', fill: '#FEF3C7' },
  excel: { label: '表格', ...GREEN },
  anki: { label: 'ANKI', ...GREEN },
  ppt: { label: 'PPT', color: '#CA5D00', fill: '#FFEDD5' },
  txt: { label: 'TXT', ...GREY },
  markdown: { label: 'MD', ...GREY },
  csv: { label: 'CSV', ...GREEN },
  image: { label: '图片', color: '#2B5EE8', fill: '#E8EEFB' },
};

/** What each tab takes until the server says otherwise, in the order of the badges. */
export const DEFAULT_TAB_UPLOAD_FORMATS: Record<UploadTab, string[]> = {
  upload: ['pdf', 'word', 'excel', 'image'],
  flashcard: ['anki', 'pdf', 'word', 'image'],
  course: ['pdf', 'word', 'image'],
};

/** The server's lists, each in place of ours where it names a format that is known here. */
export function mergeTabUploadFormatsFromApi(lists: Record<string, unknown> | null | undefined) {
  const merged = { ...DEFAULT_TAB_UPLOAD_FORMATS };
  for (const tab of Object.keys(merged) as UploadTab[]) {
    const list = lists?.[tab];
    const tokens = (Array.isArray(list) ? list : []).map((token) => String(token).trim().toLowerCase());
    const known = [...new Set(tokens)].filter((token) => Object.hasOwn(UPLOAD_FORMAT_BADGES, token));
    if (known.length) merged[tab] = known;
  }
  return merged;
}

/** For the picker, which shows more than is taken: many phones know an Anki deck only as some file. */
export const buildMimeTypesFromTokens = (tokens: string[]) => [
  ...new Set(tokens.flatMap((token) => formatOf(token).mediaTypes ?? [])),
];

/** "PDF、文档、表格" */
export const uploadSupportText = (tokens: string[]) =>
  tokens.map((token) => UPLOAD_FORMAT_BADGES[token]?.label ?? token).join('、');
