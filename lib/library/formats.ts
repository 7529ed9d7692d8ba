import type { SharedContentPreview } from '@/lib/api/library';
import { extensionOf } from '@/lib/file-names';
import type { Screen } from '@/lib/screens';
import type { IconName } from '@/lib/theme/icon-name';

/** A screen that shows contents, and the parameter in which it takes one: an id, or the file's address. */
export type Viewer = { path: Screen; takes: 'contentId' | 'sourceId' | 'id' | 'url' };

export type Format = {
  label: string;
  /** The broader word on a row's badge. */
  badge?: string;
  color: string;
  glyph: IconName;
  /** A drawing that stands in place of the glyph. */
  picture?: 'pdf' | 'word' | 'markdown' | 'text' | 'flashcard' | 'quiz';
  /** Its other names. */
  aliases?: string[];
  /** How the names of its files end; the usual ending comes first. */
  endings?: string[];
  /** What pickers know its files by. */
  mediaTypes?: string[];
  /**
   * What there is to read or see in it. "markup" is a text that reads better without its marks, "archive" what only
   * other apps open.
   */
  holds?: 'text' | 'markdown' | 'markup' | 'pages' | 'office' | 'picture' | 'video' | 'sound' | 'archive';
  /** What it says can be taken by pages, slides or sheets. */
  inPages?: boolean;
  /** Can be sent from the phone into a folder. */
  fromPhone?: boolean;
  /** Cards, questions and courses are made from it. */
  isSource?: boolean;
  viewer: Viewer;
  /** What opens it from a lesson, where that isn't `viewer`. */
  lessonViewer?: Viewer;
  /** In a lesson it is done after a round of practice; anything else is done once it was opened. */
  isPractised?: boolean;
  /** The kind of preview that a shared folder gives of it, where that isn't its text. */
  trial?: SharedContentPreview['kind'];
  /** What a content without a title is called, where the label is too short for that. */
  title?: string;
  /** How it is shown in the list of things made from a document. */
  made?: { label: string; color: string; glyph?: IconName };
};

const reader = (path: Screen): Viewer => ({ path, takes: 'contentId' });
const TEXT = reader('/text-content');
const PICTURE: Viewer = { path: '/image/image-preview', takes: 'url' };
const OFFICE = 'application/vnd.openxmlformats-officedocument';
const FILE: Viewer = { path: '/file-preview', takes: 'url' };

/** Every kind of content and what lies beside them, in the order in which lists offer them. */
export const FORMATS = {
  folder: {
    label: '文件夹',
    color: '#2563eb',
    glyph: 'folder-outline',
    viewer: { path: '/folder/[id]', takes: 'id' },
  },
  course: {
    label: '课程',
    color: '#4E6EF5',
    glyph: 'library-outline',
    viewer: { path: '/course/[id]', takes: 'id' },
  },
  flashcard: {
    label: '闪卡',
    badge: '闪卡',
    color: '#7c3aed',
    glyph: 'albums-outline',
    picture: 'flashcard',
    aliases: ['card', 'cards'],
    trial: 'flashcard',
    viewer: reader('/anki/flashcard'),
    lessonViewer: reader('/anki'),
    isPractised: true,
    made: { label: '闪卡', color: '#8b5cf6' },
  },
  quiz: {
    label: '题库',
    badge: '练习',
    color: '#d97706',
    glyph: 'help-circle-outline',
    picture: 'quiz',
    aliases: ['question', 'practice'],
    trial: 'quiz',
    viewer: reader('/question-bank/practice'),
    isPractised: true,
    made: { label: '练习题', color: '#f59e0b' },
  },
  cloze: {
    label: '填空',
    color: '#16a34a',
    glyph: 'create-outline',
    picture: 'quiz',
    trial: 'cloze',
    viewer: reader('/study_detail/cloze'),
    isPractised: true,
    made: { label: '填空', color: '#10b981' },
  },
  mindmap: {
    label: '脑图',
    badge: '脑图',
    color: '#0f766e',
    glyph: 'git-network-outline',
    viewer: reader('/mindmap-content'),
    title: '思维导图',
    made: { label: '脑图', color: '#06b6d4' },
  },
  slides: {
    label: '幻灯',
    badge: '幻灯片',
    color: '#ea580c',
    glyph: 'easel-outline',
    aliases: ['slide_deck'],
    trial: 'other',
    viewer: reader('/slides-viewer'),
    title: '幻灯片',
    made: { label: '幻灯片', color: '#ec4899' },
  },
  section_summary: {
    label: '本节概要',
    color: '#6366f1',
    glyph: 'list-outline',
    holds: 'markdown',
    viewer: TEXT,
    made: { label: '内容摘要', color: '#6366f1', glyph: 'reader-outline' },
  },
  study_outline: {
    label: '知识大纲',
    color: '#6366f1',
    glyph: 'list-outline',
    aliases: ['outline'],
    holds: 'markdown',
    viewer: TEXT,
    made: { label: '大纲', color: '#3b82f6', glyph: 'document-text-outline' },
  },
  question_study: {
    label: '核心问题',
    color: '#16a34a',
    glyph: 'help-buoy-outline',
    viewer: reader('/question-study/content'),
    title: '核心问题引导',
  },
  qa_explain: {
    label: '答疑笔记',
    color: '#0891b2',
    glyph: 'chatbubbles-outline',
    holds: 'markdown',
    viewer: TEXT,
  },
  knowledge_image: {
    label: '知识图解',
    badge: '知识图解',
    color: '#2563eb',
    glyph: 'image-outline',
    holds: 'picture',
    trial: 'media',
    viewer: PICTURE,
    made: { label: '知识图解', color: '#16A34A' },
  },
  wordbook: {
    label: '词书',
    color: '#2563eb',
    glyph: 'book-outline',
    viewer: reader('/tools/word-memo/book/[contentId]'),
    isPractised: true,
  },
  pdf: {
    label: 'PDF',
    badge: 'PDF',
    color: '#dc2626',
    glyph: 'document-outline',
    picture: 'pdf',
    aliases: ['document'],
    endings: ['pdf'],
    mediaTypes: ['application/pdf'],
    holds: 'pages',
    inPages: true,
    fromPhone: true,
    isSource: true,
    viewer: { path: '/pdf/pdf-preview', takes: 'sourceId' },
  },
  markdown: {
    label: 'MD',
    badge: '文档',
    color: '#5b8dee',
    glyph: 'document-text-outline',
    picture: 'markdown',
    endings: ['md', 'markdown'],
    mediaTypes: ['text/markdown'],
    holds: 'markdown',
    isSource: true,
    viewer: TEXT,
    made: { label: '笔记', color: '#3b82f6' },
  },
  doc: {
    label: 'DOC',
    badge: '文档',
    color: '#1d4ed8',
    glyph: 'document-outline',
    picture: 'word',
    aliases: ['word', 'rtf'],
    endings: ['doc', 'docx'],
    mediaTypes: ['application/msword', `${OFFICE}.wordprocessingml.document`],
    holds: 'office',
    fromPhone: true,
    isSource: true,
    viewer: FILE,
  },
  xlsx: {
    label: '表格',
    color: '#15803d',
    glyph: 'document-outline',
    aliases: ['excel'],
    endings: ['xlsx', 'xls'],
    mediaTypes: ['application/vnd.ms-excel', `${OFFICE}.spreadsheetml.sheet`],
    holds: 'office',
    inPages: true,
    fromPhone: true,
    isSource: true,
    viewer: FILE,
  },
  csv: {
    label: 'CSV',
    color: '#0d9488',
    glyph: 'document-outline',
    endings: ['csv'],
    mediaTypes: ['text/csv'],
    holds: 'markup',
    isSource: true,
    viewer: FILE,
  },
  ppt: {
    label: 'PPT',
    badge: '幻灯片',
    color: '#ea580c',
    glyph: 'easel-outline',
    endings: ['ppt', 'pptx'],
    mediaTypes: [`${OFFICE}.presentationml.presentation`],
    holds: 'office',
    inPages: true,
    fromPhone: true,
    isSource: true,
    viewer: FILE,
    made: { label: '幻灯片', color: '#ec4899' },
  },
  txt: {
    label: 'TXT',
    badge: '文档',
    color: '#6b7280',
    glyph: 'document-outline',
    picture: 'text',
    aliases: ['text'],
    endings: ['txt'],
    mediaTypes: ['text/plain'],
    holds: 'text',
    isSource: true,
    viewer: TEXT,
  },
  image: {
    label: '图片',
    color: '#2563eb',
    glyph: 'document-outline',
    endings: ['jpg', 'jpeg', 'png', 'gif', 'webp', 'bmp', 'svg', 'heic', 'heif', 'tiff', 'tif'],
    mediaTypes: ['image/*'],
    holds: 'picture',
    fromPhone: true,
    isSource: true,
    trial: 'media',
    viewer: PICTURE,
  },
  video: {
    label: '视频',
    badge: '视频',
    color: '#db2777',
    glyph: 'videocam-outline',
    aliases: ['bili_video', 'slides_video'],
    endings: ['mp4', 'mov', 'webm'],
    holds: 'video',
    trial: 'video',
    viewer: reader('/video/player'),
    made: { label: '视频', color: '#6366f1' },
  },
  audio: {
    label: '音频',
    badge: '音频',
    color: '#7c3aed',
    glyph: 'headset-outline',
    aliases: ['podcast'],
    endings: ['mp3', 'wav', 'm4a'],
    holds: 'sound',
    trial: 'media',
    viewer: FILE,
    made: { label: '音频', color: '#6366f1' },
  },
  json: {
    label: 'JSON',
    color: '#0891b2',
    glyph: 'document-outline',
    endings: ['json'],
    holds: 'text',
    viewer: FILE,
  },
  html: {
    label: '网页',
    color: '#f97316',
    glyph: 'document-outline',
    endings: ['html', 'htm'],
    holds: 'markup',
    isSource: true,
    viewer: FILE,
  },
  opml: {
    label: 'OPML',
    badge: '文档',
    color: '#0f766e',
    glyph: 'git-network-outline',
    endings: ['opml'],
    holds: 'markup',
    isSource: true,
    viewer: TEXT,
  },
  apkg: {
    label: 'Anki',
    color: '#7c3aed',
    glyph: 'albums-outline',
    aliases: ['anki'],
    endings: ['apkg'],
    mediaTypes: ['application/zip', 'application/octet-stream', 'application/x-zip-compressed'],
    holds: 'archive',
    viewer: FILE,
  },
  other: {
    label: '其他',
    color: '#94a3b8',
    glyph: 'document-outline',
    viewer: FILE,
    made: { label: '其他', color: '#6366f1' },
  },
} satisfies Record<string, Format>;

const formats = new Map<string, Format>(Object.entries(FORMATS));
const folded = new Map(
  Object.entries<Format>(FORMATS).flatMap(([key, { aliases = [], endings = [] }]) =>
    [...aliases, ...endings].map((name) => [name, key]),
  ),
);

/** What a server calls "DOCX" or "docx" is "doc" here. A key that the table doesn't know stays as it is. */
export function normalizeFormat(key: string | null | undefined) {
  const name = key?.trim().toLowerCase() || 'other';
  return folded.get(name) ?? name;
}

/** How a kind of content looks; one that the table doesn't know is called by its own name. */
export function formatOf(key: string | null | undefined): Format {
  const name = normalizeFormat(key);
  return formats.get(name) ?? { ...FORMATS.other, label: name };
}

const isOneOf =
  (...kinds: Format['holds'][]) =>
  (key: string | null | undefined) =>
    kinds.includes(formatOf(key).holds);

/** Its file is a text that can be shown as it was written. */
export const isText = isOneOf('text', 'markdown', 'markup');
/** What its text marks is drawn: headings, lists, what is bold. */
export const readsAsMarkdown = isOneOf('markdown', 'markup', 'picture', 'office');
/** There are no words to read in it. */
export const isMedia = isOneOf('picture', 'sound', 'video');

export type Formatted = {
  content_format?: string | null;
  original_filename?: string | null;
  file_url?: string | null;
};

/** The kind of a content; where the server names none, the ending of its file says it. */
export function resolvedFormatKey({ content_format, original_filename, file_url }: Formatted) {
  if (content_format) return normalizeFormat(content_format);
  const ending = normalizeFormat(extensionOf(original_filename || file_url));
  return formats.has(ending) ? ending : 'other';
}

export const getFormatLabel = (key: string | null | undefined) => formatOf(key).label;
export const getFormatColor = (key: string | null | undefined) => formatOf(key).color;
export const getRecentFileTypeLabel = (key: string | null | undefined) => formatOf(key).badge ?? '内容';

/** Whether a picture can be fetched from there. */
export const isRemoteImage = (address: string | null | undefined) => /^https?:\/\//.test(address ?? '');
