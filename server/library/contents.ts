import { dayText } from '../china-time';
import { addressOf, type Files } from '../files';
import { gone } from '../route';
import { now, type Store, type User } from '../store';
import type { Content } from './records';

/** What a content keeps in tables of its own goes with it when it is copied or removed. */
type Belongings = { copy: (from: Content, to: Content) => void; remove: (content: Content) => void };
type Place = Pick<Content, 'user_id' | 'folder_id' | 'source_content_id'>;
type KeptFile = { path: string; name: string; type: string; size: number };
type Made = Pick<Content, 'title' | 'content_format'> & Partial<Content> & { text?: string };

export type Contents = ReturnType<typeof openContents>;

export function openContents(store: Store, files: Files) {
  const { contents, contentTexts } = store;
  const belongings: Belongings[] = [];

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
    const content = contents.add({
      description: '',
      source_type: 'upload',
      file: null,
      thumbnail: null,
      original_filename: null,
      mime_type: null,
      file_size: null,
      created_at: now(),
      deleted_at: null,
      ...fields,
      ...place,
    });
    if (text !== undefined) setText(content, text);
    return content;
  }

  return {
    /** Names another table whose records belong to contents. */
    owns: (table: Belongings) => belongings.push(table),

    own(user: User, id: number) {
      const content = contents.get(id);
      return content?.user_id === user.id && !content.deleted_at ? content : gone('内容不存在或无权访问');
    },

    /** A file that was sent in. Its title is its name, unless the learner gave one. */
    addFile(
      user: User,
      { path, name, type, size }: KeptFile,
      { title = '', folder_id = null as number | null },
    ) {
      const content_format = formatOf(name, type);
      return add(
        { user_id: user.id, folder_id, source_content_id: null },
        {
          title: title.trim() || name.replace(/(.)\.\w+$/, '$1'),
          content_format,
          source_type: content_format === 'pdf' ? 'pdf' : 'upload',
          file: path,
          thumbnail: content_format === 'image' ? path : null,
          original_filename: name,
          mime_type: type,
          file_size: size,
        },
      );
    },

    /** What was made from a content lies beside it. */
    addMade: (source: Content, made: Made) =>
      add(
        { user_id: source.user_id, folder_id: source.folder_id, source_content_id: source.id },
        { source_type: 'ai_generate', ...made },
      ),

    copy(content: Content, place: Place) {
      const { id: _, ...fields } = content;
      const copy = add(place, { ...fields, created_at: now() });
      for (const table of belongings) table.copy(content, copy);
      return copy;
    },

    bin: ({ id }: Content) => contents.change(id, { deleted_at: now() }),

    remove(content: Content) {
      for (const table of belongings) table.remove(content);
      contents.remove(content.id);
      if (content.file && !contents.count({ file: content.file })) files.remove(content.file);
    },

    change(content: Content, { text, ...fields }: Partial<Made>) {
      if (text !== undefined) setText(content, text);
      return contents.change(content.id, fields) ?? content;
    },

    /** As lists show them: without texts and pages. */
    listed(list: Content[], origin: string) {
      const derived = contents.countBy('source_content_id', {
        source_content_id: list.map(({ id }) => id),
        deleted_at: null,
      });
      return list.map(({ user_id: _, deleted_at: __, file, thumbnail, ...content }) => ({
        ...content,
        file_url: addressOf(origin, file),
        thumbnail_url: addressOf(origin, thumbnail),
        derived_content_count: derived.get(content.id) ?? 0,
        formatted_size: sizeText(content.file_size),
        formatted_date: dayText(content.created_at),
      }));
    },

    textOf,
  };
}

const FORMATS = {
  markdown: 'md markdown',
  txt: 'txt text log ini cfg conf yaml yml xml py js ts java c cpp h go rs rb php swift kt scala r sql css',
  html: 'html htm',
  image: 'jpg jpeg png gif webp bmp svg ico heic heif tiff tif',
  video: 'mp4 webm avi mov mkv wmv flv m4v',
  audio: 'mp3 wav ogg flac aac m4a wma',
};
const AS_NAMED = ['pdf', 'doc', 'docx', 'ppt', 'pptx', 'xls', 'xlsx', 'csv', 'json'];

/** The ending of a name decides, then the type that was sent with it. */
export function formatOf(name: string, type: string) {
  const ending = /[^.]\.(\w+)$/.exec(name)?.[1]?.toLowerCase() ?? '';
  if (AS_NAMED.includes(ending)) return ending;
  const named = Object.entries(FORMATS).find(([, endings]) => endings.split(' ').includes(ending));
  const [family = ''] = type.split('/');
  return named?.[0] ?? (['image', 'video', 'audio'].includes(family) ? family : 'other');
}

function sizeText(bytes: number | null) {
  if (!bytes) return '';
  const steps = bytes < 1024 ? 0 : bytes < 1024 ** 2 ? 1 : bytes < 1024 ** 3 ? 2 : 3;
  return `${(bytes / 1024 ** steps).toFixed(steps ? 1 : 0)}${['B', 'KB', 'MB', 'GB'][steps]}`;
}
