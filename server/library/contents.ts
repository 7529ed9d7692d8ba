import type { ContentItem } from '@/lib/api/library';
import { formatFileSize } from '@/lib/file-names';
import { resolvedFormatKey } from '@/lib/library/formats';
import { categorizeUploadFile } from '@/lib/upload-limits/rules';
import { dayText } from '../china-time';
import { now } from '../clock';
import { addressOf, type Files } from '../files';
import type { Reader } from '../reading/reader';
import { gone } from '../refusal';
import { type Shown, without } from '../shown';
import type { Store, User } from '../store';
import type { Content } from './records';

/** What a content keeps in tables of its own goes with it when it is copied or removed. */
type Belongings = { copy: (from: Content, to: Content) => void; remove: (content: Content) => void };
/** A way by which somebody else's content can be read. */
type Way = (user: User, content: Content) => boolean;
type Place = Pick<Content, 'user_id' | 'folder_id'> & Partial<Pick<Content, 'source_content_id'>>;
type KeptFile = { path: string; name: string; type: string };
type Made = Pick<Content, 'title' | 'content_format'> & Partial<Content> & { text?: string };

const WITHOUT_WORDS = ['image', 'video', 'audio'];
const PLAIN_TEXT = ['txt', 'markdown', 'csv', 'json'];
const DRAWABLE = /\.(png|jpe?g|webp|gif|bmp)$/;

export type Contents = ReturnType<typeof openContents>;

export function openContents(store: Store, files: Files, reader: Reader) {
  const { contents, contentTexts, courses } = store;
  const belongings: Belongings[] = [];
  const ways: Way[] = [];

  const textOf = (content: Content) => contentTexts.first({ content_id: content.id })?.text;
  function setText({ id }: Content, text: string) {
    const kept = contentTexts.first({ content_id: id });
    if (kept) contentTexts.change(kept.id, { text });
    else contentTexts.add({ content_id: id, text });
  }
  belongings.push({
    copy(from, to) {
      const text = textOf(from);
      if (text !== undefined) setText(to, text);
    },
    remove: ({ id }) => contentTexts.removeWhere({ content_id: id }),
  });

  function add(place: Place, { text, ...fields }: Made) {
    const content = contents.add({ ...fields, ...place });
    if (text !== undefined) setText(content, text);
    return content;
  }

  /** What its file says, page by page. */
  async function pagesOf({ file, content_format }: Content) {
    if (!file || WITHOUT_WORDS.includes(content_format)) return [];
    return PLAIN_TEXT.includes(content_format) ? [files.read(file).toString()] : reader.pagesOf(file);
  }

  const itemOf = (content: Content, origin: string, derived_content_count = 0): Shown<ContentItem> => ({
    ...without(content, 'user_id', 'node_id', 'deleted_at', 'file', 'thumbnail'),
    file_url: addressOf(origin, content.file),
    thumbnail_url: addressOf(origin, content.thumbnail),
    derived_content_count,
    formatted_size: formatFileSize(content.file_size),
    formatted_date: dayText(content.created_at),
  });
  const shown = (content: Content, origin: string) =>
    itemOf(content, origin, contents.count({ source_content_id: content.id, deleted_at: null }));

  const isOpen = (user: User, content: Content) =>
    content.user_id === user.id ? !content.deleted_at : ways.some((way) => way(user, content));

  return {
    /** Names another table whose records belong to contents. */
    owns: (table: Belongings) => belongings.push(table),

    /** Names a way to read the contents of others, as by following a course. */
    opens: (way: Way) => ways.push(way),

    own(user: User, id: number) {
      const content = contents.get(id);
      return content?.user_id === user.id && !content.deleted_at ? content : gone('内容不存在或无权访问');
    },
    isOpen(user: User, id: number | null) {
      const content = id && contents.get(id);
      return Boolean(content && isOpen(user, content));
    },
    /** One's own, or one that somebody lets them read. */
    seen(user: User, id: number) {
      const content = contents.get(id);
      return content && isOpen(user, content) ? content : gone('内容不存在或无权访问');
    },

    add,

    /** What was made from a content lies beside it. */
    addMade: (source: Content, made: Made) =>
      add(
        { user_id: source.user_id, folder_id: source.folder_id, source_content_id: source.id },
        { source_type: 'ai_generate', ...made },
      ),

    /** A file that was sent in. Its title is its name, unless the learner gave one. */
    async addFile(place: Place, { path, name, type }: KeptFile, { title = '', description = '' } = {}) {
      const content_format = formatOfFile({ path, name, type });
      if ([...PLAIN_TEXT, 'html'].includes(content_format)) await reader.toUtf8(path, place.user_id);
      const content = add(place, {
        title: title.trim() || name.replace(/(.)\.\w+$/, '$1'),
        description,
        content_format,
        source_type: content_format === 'pdf' ? 'pdf' : 'upload',
        file: path,
        thumbnail: DRAWABLE.test(path) ? `${path}/small.jpg` : null,
        original_filename: name,
        mime_type: type || null,
        file_size: files.sizeOf(path),
      });
      if (![...PLAIN_TEXT, ...WITHOUT_WORDS].includes(content_format)) reader.begin(path);
      return content;
    },

    copy(content: Content, place: Place) {
      const copy = add(place, { ...without(content, 'id'), created_at: now() });
      for (const table of belongings) table.copy(content, copy);
      return copy;
    },

    bin: ({ id }: Content) => contents.change(id, { deleted_at: now() }),

    remove(content: Content) {
      for (const table of belongings) table.remove(content);
      contents.remove(content.id);
      const { file } = content;
      if (!file || contents.count({ file }) || courses.count({ source_file: file })) return;
      files.remove(file);
      reader.forget(file);
    },

    change(content: Content, { text, ...fields }: Partial<Made>) {
      if (text !== undefined) setText(content, text);
      return contents.change(content.id, fields) ?? content;
    },

    textOf,
    pagesOf,

    /** As lists show them: without texts and pages. */
    shown,
    listed(list: Content[], origin: string) {
      const source_content_id = list.map(({ id }) => id);
      const derived = contents.countBy('source_content_id', { source_content_id, deleted_at: null });
      return list.map((content) => itemOf(content, origin, derived.get(content.id)));
    },

    /** As its viewer shows it. */
    async whole(content: Content, origin: string): Promise<ContentItem> {
      const item = shown(content, origin);
      const pages = content.content_format === 'pdf' ? await pagesOf(content) : [];
      return {
        ...item,
        text_content: textOf(content),
        pages_images: pages.map((_, place) => `${item.file_url}/page-${place + 1}.jpg`),
      };
    },
  };
}

/** The ending of a name decides, then the type that was sent with it. */
function formatOfFile({ path, name, type }: KeptFile) {
  const named = resolvedFormatKey({ original_filename: path });
  const category = categorizeUploadFile({ name, type });
  if (named !== 'other') return named;
  return category === 'text' ? 'txt' : WITHOUT_WORDS.includes(category) ? category : named;
}
