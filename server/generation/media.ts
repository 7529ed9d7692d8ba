import type { SlidesDeck } from '@/lib/api/library';
import type { Context } from '../context';
import type { Jobs } from '../helpers/jobs';
import type { Content } from '../library/records';
import { Refusal } from '../refusal';
import type { User } from '../store';
import { knownTo, scansOf } from './known';
import type { Work } from './tasks';

type Made = Partial<Content> & Pick<Content, 'title' | 'content_format'>;

/** Keeps what was made as a file in a content of its own. */
function kept({ files, contents }: Context, user: User, made: Made, name: string, bytes: Uint8Array) {
  const file = files.keep(name, Buffer.from(bytes));
  const content = contents.add(
    { user_id: user.id, folder_id: made.folder_id ?? null },
    {
      ...made,
      source_type: 'ai_generate',
      file,
      thumbnail: made.content_format === 'video' ? null : `${file}/small.jpg`,
      original_filename: name,
      file_size: bytes.length,
    },
  );
  return { content_id: content.id, item_count: 1 };
}

type Film = { title: string; source: Content; deck: SlidesDeck };

export const slidesVideo =
  (context: Context, user: User, { title, source, deck }: Film): Work =>
  async (tell) => {
    await tell('正在合成视频...');
    const bytes = await context.helpers.ask(user.id, 'makeSlidesVideo', deck);
    const folder_id = source.user_id === user.id ? source.folder_id : null;
    const made = {
      title,
      content_format: 'video',
      mime_type: 'video/mp4',
      source_content_id: source.id,
      folder_id,
    };
    return () => kept(context, user, made, `${title}.mp4`, bytes);
  };

type Picture = { title: string } & Omit<Parameters<Jobs['drawKnowledgeImage']>[0], 'known'>;

export const knowledgeImage =
  (context: Context, user: User, { title, ...wish }: Picture): Work =>
  async (tell) => {
    await tell('正在绘制知识图解...');
    const made = { title, content_format: 'knowledge_image', mime_type: 'image/png' };
    for (;;)
      try {
        const known = await knownTo(context, user, wish.prompt);
        const bytes = await context.helpers.ask(user.id, 'drawKnowledgeImage', { ...wish, known });
        return () => kept(context, user, made, `${title}.png`, bytes);
      } catch (error) {
        // It may stand in photos and scans that nobody has needed yet.
        const isUntold = error instanceof Refusal && error.status === 404;
        if (!isUntold || !(await context.reader.readOn(scansOf(context.store, user), tell))) throw error;
      }
  };
