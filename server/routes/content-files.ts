import type { Context } from '../context';
import type { Content } from '../library/records';
import type { DeckFormat } from '../printing/deck';
import { refuse } from '../refusal';
import { FileAnswer } from '../route';
import type { Sent } from '../sent';
import type { User } from '../store';

const DECK_FORMATS = ['txt', 'md', 'json', 'pdf', 'apkg'] as const satisfies DeckFormat[];

/** Contents as files to take home. */
export function contentFileRoutes({ route, contents, flashcards, helpers }: Context) {
  type Write = (user: User, content: Content, wish: Sent) => Promise<FileAnswer>;
  /** By the format of the content; the wish names that of the file. */
  const writers: Record<string, Write | undefined> = {
    async flashcard(user, deck, wish) {
      const format = wish.choice('format', DECK_FORMATS) ?? refuse(400, '请选择格式');
      return new FileAnswer(
        await helpers.ask(user.id, 'printDeck', deck.title, flashcards.chaptersOf(deck), format),
      );
    },
  };
  route('GET /study/contents/{content_id}/export')<FileAnswer>(({ user, params, query }) => {
    const content = contents.seen(user, params.content_id);
    const write = writers[content.content_format] ?? refuse(400, '该内容不能导出');
    return write(user, content, query);
  });
}
