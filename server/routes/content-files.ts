/*
 * Turns a study content into a file for download. The content's own format picks a writer from a
 * table, and the query names the format of the file. The writer leaves the printing to a helper
 * and wraps the result as the answer. Contents whose format has no writer are refused.
 */
import type { Context } from '../context';
import type { Content } from '../library/records';
import type { DeckFormat } from '../printing/deck';
import type { MindmapFormat } from '../printing/mindmap';
import { refuse } from '../refusal';
import { FileAnswer } from '../route';
import type { Sent } from '../sent';
import type { User } from '../store';

/**
 * The const assertion keeps the exact names for choice, while satisfies makes the compiler reject
 * a name that the printer's type doesn't know.
 */
const DECK_FORMATS = ['txt', 'md', 'json', 'pdf', 'apkg'] as const satisfies DeckFormat[];
const MAP_FORMATS = ['pdf', 'opml', 'xmind'] as const satisfies MindmapFormat[];
const NO_FORMAT = '请选择格式';

/** Contents as files to take home. */
export function contentFileRoutes({ route, contents, flashcards, helpers }: Context) {
  type Write = (user: User, content: Content, wish: Sent) => Promise<FileAnswer>;
  /** By the format of the content; the wish names that of the file. */
  const writers: Record<string, Write | undefined> = {
    async flashcard(user, deck, wish) {
      const format = wish.choice('format', DECK_FORMATS) ?? refuse(400, NO_FORMAT);
      return new FileAnswer(
        await helpers.ask(user.id, 'printDeck', deck.title, flashcards.chaptersOf(deck), format),
      );
    },
    async mindmap(user, map, wish) {
      const format = wish.choice('format', MAP_FORMATS) ?? refuse(400, NO_FORMAT);
      // The printer takes a single text, so the pieces are joined with line breaks.
      const text = (await contents.wordsOf(map)).join('\n');
      return new FileAnswer(await helpers.ask(user.id, 'printMindmap', map.title, text, format));
    },
  };
  route('GET /study/contents/{content_id}/export')<FileAnswer>(({ user, params, query }) => {
    const content = contents.seen(user, params.content_id);
    const write = writers[content.content_format] ?? refuse(400, '该内容不能导出');
    return write(user, content, query);
  });
}
