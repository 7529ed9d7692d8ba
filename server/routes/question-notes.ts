import type { Page } from '@/lib/api/call';
import type { NotedQuestionItem, PublicQuestionNote, QuestionItemNote } from '@/lib/api/question-banks';
import { shownItem } from '../banks/questions';
import type { ItemNote } from '../banks/records';
import { now } from '../clock';
import type { Context } from '../context';
import { refuse } from '../refusal';

const LONGEST_NOTE = 20_000;

type OwnNote = { note: QuestionItemNote | null };

/** What learners write about questions, for themselves or for everybody. */
export function questionNoteRoutes({ route, store, banks }: Context) {
  const shown = ({ id, body, is_public, updated_at }: ItemNote) => ({ id, body, is_public, updated_at });

  route.open('GET /question-banks/{bank_id}/items/{item_id}/note')<OwnNote>(({ user, params }) => {
    const note = store.itemNotes.first({ item_id: banks.item(user, params).id, user_id: user?.id ?? 0 });
    return { note: note ? shown(note) : null };
  });
  route('PUT /question-banks/{bank_id}/items/{item_id}/note')<OwnNote>(({ user, params, body }) => {
    const { id: item_id, bank_id } = banks.item(user, params);
    const text = body.typed('body') ?? '';
    if (!text.trim()) refuse(400, '笔记不能为空');
    if (text.length > LONGEST_NOTE) refuse(400, `笔记最多 ${LONGEST_NOTE} 字`);
    const before = store.itemNotes.first({ item_id, user_id: user.id });
    const is_public = body.flag('is_public') ?? before?.is_public ?? false;
    const note = { user_id: user.id, bank_id, item_id, body: text, is_public, updated_at: now() };
    const kept = (before && store.itemNotes.change(before.id, note)) ?? store.itemNotes.add(note);
    return { note: shown(kept) };
  });
  route('DELETE /question-banks/{bank_id}/items/{item_id}/note')(({ user, params }) => {
    store.itemNotes.removeWhere({ item_id: banks.item(user, params).id, user_id: user.id });
    return { success: true };
  });

  route.open('GET /question-banks/{bank_id}/items/notes-status')<Record<string, string>>(
    ({ user, query }) => {
      const notes = store.itemNotes.where({ item_id: query.ids('item_ids'), user_id: user?.id ?? 0 });
      return Object.fromEntries(notes.map(({ item_id, body }) => [item_id, body]));
    },
  );
  route.open('GET /question-banks/{bank_id}/items/notes')<Page<NotedQuestionItem>>(
    ({ user, params, query, origin }) => {
      const mine = { user_id: user?.id ?? 0, bank_id: banks.seen(user, params.bank_id).id };
      const notes = store.itemNotes.where(mine, { by: 'updated_at', newest: true, ...query.slice() });
      const items = store.bankItems.where({ id: notes.map(({ item_id }) => item_id) });
      const noted = notes.flatMap((note): NotedQuestionItem[] => {
        const item = items.find(({ id }) => id === note.item_id);
        return item ? [{ item: shownItem(item, origin), note: shown(note) }] : [];
      });
      return { items: noted, total: store.itemNotes.count(mine) };
    },
  );
  route.open('GET /question-banks/{bank_id}/items/{item_id}/public-notes')<Page<PublicQuestionNote>>(
    ({ user, params, query }) => {
      const { id: item_id } = banks.item(user, params);
      const notes = store.itemNotes
        .where({ item_id, is_public: true }, { by: 'updated_at', newest: true })
        .filter(({ user_id }) => user_id !== user?.id);
      const { offset, limit } = query.slice(20);
      const authors = store.users.where({ id: notes.map(({ user_id }) => user_id) });
      const items = notes.slice(offset, offset + limit).flatMap(({ id, body, updated_at, user_id }) => {
        const author = authors.find((one) => one.id === user_id);
        if (!author) return [];
        const { nickname, user_displayid } = author;
        return { id, body, updated_at, author: { id: user_id, nickname, user_displayid } };
      });
      return { items, total: notes.length };
    },
  );
}
