import type {
  GroupProgress,
  KnowledgeDistribution,
  NotedQuestionItem,
  PublicQuestionNote,
  ReviewCounts,
} from '@/lib/api/question-banks';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { findItems, itemsToReview } from '../banks/finding';
import { addQuestions, chapterPaths, draftsOf, onPaper, shownItem, withAddresses } from '../banks/questions';
import type { Bank, Item, ItemNote } from '../banks/records';
import type { Context } from '../context';
import { CITED, shuffled } from '../making/questions';
import { FileAnswer, refuse, sliceOf } from '../route';
import { now, type User } from '../store';

const idsOf = (value: unknown) =>
  [value]
    .flat()
    .flatMap((text) => String(text ?? '').split(','))
    .map(Number)
    .filter((id) => id > 0);

export function questionBankRoutes(context: Context) {
  bankRoutes(context);
  itemRoutes(context);
  reviewRoutes(context);
  noteRoutes(context);
  fileRoutes(context);
}

function bankRoutes({ route, store, banks }: Context) {
  route.open('GET /question-banks', ({ user, query, origin }) => {
    const { category_id, subcategory_id, creator_user_id, include_public, is_public } = query;
    const keyword = String(query.keyword ?? '').trim();
    const isMarket = include_public === 'true' || is_public === 'true';
    const number = (value: unknown) => Number(value) || undefined;
    const found = isMarket
      ? store.banks
          .where(
            {
              is_public: true,
              user_id: number(creator_user_id),
              category_id: number(category_id),
              subcategory_id: number(subcategory_id),
            },
            { newest: true },
          )
          .filter(({ title, description, category_name, subcategory_name }) =>
            [title, description, category_name, subcategory_name].some((text) => text.includes(keyword)),
          )
      : user
        ? banks.of(user)
        : [];
    const { offset, limit } = sliceOf(query, 50);
    return { items: banks.listed(found.slice(offset, offset + limit), user, origin), total: found.length };
  });
  route.open('GET /question-banks/{bank_id}', ({ user, params, origin }) => {
    return banks.listed([banks.seen(user, params.bank_id)], user, origin)[0];
  });
  route.open('GET /question-banks/{bank_id}/groups', ({ user, params }) => ({
    tree: banks.chapters(banks.seen(user, params.bank_id)),
  }));
  route.open('GET /question-banks/{bank_id}/question-type-stats', ({ user, params }) => {
    const { id: bank_id } = banks.seen(user, params.bank_id);
    const counts = store.bankItems.countBy('question_type', { bank_id });
    return { stats: [...counts].map(([question_type, count]) => ({ question_type, count })) };
  });

  route.open(
    'GET /question-banks/{bank_id}/knowledge-points/distribution-by-group',
    ({ user, params }): KnowledgeDistribution => {
      const { id: bank_id } = banks.seen(user, params.bank_id);
      const points = store.knowledgePoints.where({ bank_id });
      const items = store.bankItems.where({ bank_id });
      const itemsOf = (chapter: number | null) => items.filter(({ group_id }) => group_id === chapter);
      const pointsOf = (list: Item[]) => ({
        knowledge_points: points.flatMap(({ id, title }) => {
          const question_count = list.filter((item) => item.knowledge_point_ids.includes(id)).length;
          return question_count ? { id, title, question_count } : [];
        }),
        no_knowledge_point_count: list.filter((item) => !item.knowledge_point_ids.length).length,
      });
      return {
        groups: store.bankGroups.where({ bank_id }).map(({ id, parent_id, title }) => {
          const own = itemsOf(id);
          return {
            group_id: id,
            parent_id,
            group_title: title,
            question_count: own.length,
            ...pointsOf(own),
          };
        }),
        ungrouped: pointsOf(itemsOf(null)),
      };
    },
  );

  /** The bank that practises a generated quiz. */
  route.open('GET /study/contents/{id}/quiz-routing', ({ user, params }) => {
    const bank = store.banks.first({ content_id: params.id });
    return { bank_id: bank ? banks.seen(user, bank.id).id : null, group_id: null };
  });
}

function itemRoutes({ route, store, banks, helpers }: Context) {
  /** What the bank's explanations say about a topic; those of generated questions only repeat others. */
  const knownAbout = (bank: Bank, topic: string) =>
    findItems(store, bank, {})
      .items.filter(
        ({ question, explanation, tags }) =>
          !explanation.includes(CITED) &&
          [question, explanation, ...tags].some((text) => text.includes(topic)),
      )
      .map(({ explanation }) => stripHtmlForPreview(explanation))
      .join('\n');

  route.open('GET /question-banks/{bank_id}/items', ({ user, params, query, origin }) => {
    const bank = banks.seen(user, params.bank_id);
    const { items, total } = findItems(store, bank, query, sliceOf(query, 50));
    return { items: items.map((item) => shownItem(item, origin)), total };
  });
  route.open('GET /question-banks/{bank_id}/items/by-ids', ({ user, params, query, origin }) => {
    const { id: bank_id } = banks.seen(user, params.bank_id);
    const ids = idsOf(query.ids);
    const found = new Map(store.bankItems.where({ bank_id, id: ids }).map((item) => [item.id, item]));
    const items = ids.flatMap((id) => found.get(id) ?? []).map((item) => shownItem(item, origin));
    return { items, total: items.length };
  });
  route.open('GET /question-banks/{bank_id}/random', ({ user, params, query, origin }) => {
    const bank = banks.seen(user, params.bank_id);
    const { limit } = sliceOf({ limit: query.count }, 30);
    const items = shuffled(findItems(store, bank, query).items).slice(0, limit);
    return { items: items.map((item) => shownItem(item, origin)), count: items.length };
  });
  route('POST /question-banks/{bank_id}/generate', async ({ user, params, body }) => {
    const bank = banks.own(user, params.bank_id);
    const topic = String(body.topic ?? '').trim() || refuse(400, '请先输入主题 / 知识点');
    const drafts = await helpers.ask(user.id, 'makeQuestions', knownAbout(bank, topic), {
      topic,
      count: Math.min(Math.max(Math.trunc(Number(body.count)) || 5, 1), 20),
      question_type: body.question_type ? String(body.question_type) : 'single_choice',
      difficulty: body.difficulty ? String(body.difficulty) : undefined,
    });
    const chapters = [...chapterPaths(store, bank.id).values()];
    const chapter = chapters.find((path) => path.at(-1) === topic) ?? (chapters.length ? [topic] : []);
    return {
      count: addQuestions(
        store,
        bank,
        drafts.map((draft) => ({ ...draft, chapter })),
      ).length,
    };
  });
}

/** What a learner comes back to: wrong answers, stars, and how far each chapter has been practised. */
function reviewRoutes({ route, store, banks }: Context) {
  for (const kind of ['wrong', 'favorite'] as const)
    route.open(`GET /question-banks/{bank_id}/practice/${kind}-items`, ({ user, params, query, origin }) => {
      const ids = itemsToReview(store, user, banks.seen(user, params.bank_id), kind);
      const items = store.bankItems.where({ id: ids }, sliceOf(query, 200));
      return { items: items.map((item) => shownItem(item, origin)), total: ids.length };
    });

  route.open('GET /question-banks/{bank_id}/practice/group-progress', ({ user, params }): GroupProgress[] => {
    const mine = { user_id: user?.id ?? 0, bank_id: banks.seen(user, params.bank_id).id };
    const answered = store.lastVerdicts.countBy('group_id', mine);
    const correct = store.lastVerdicts.countBy('group_id', { ...mine, is_correct: true });
    return [...answered].flatMap(([group_id, answered_count]) =>
      group_id === null ? [] : { group_id, answered_count, correct_count: correct.get(group_id) ?? 0 },
    );
  });
  route.open('POST /question-banks/practice/review-counts', ({ user, body }): ReviewCounts => {
    const mine = { user_id: user?.id ?? 0, bank_id: idsOf(body.bank_ids) };
    const wrong = store.lastVerdicts.countBy('bank_id', { ...mine, is_correct: false });
    const favorite = store.itemFavorites.countBy('bank_id', mine);
    const notes = store.itemNotes.countBy('bank_id', mine);
    return Object.fromEntries(
      mine.bank_id.map((id) => [
        id,
        { wrong: wrong.get(id) ?? 0, favorite: favorite.get(id) ?? 0, notes: notes.get(id) ?? 0 },
      ]),
    );
  });

  route('POST /question-banks/{bank_id}/items/{item_id}/favorite', ({ user, params }) => {
    const { id: item_id, bank_id } = banks.item(user, params);
    const star = store.itemFavorites.first({ item_id, user_id: user.id });
    if (star) store.itemFavorites.remove(star.id);
    const favorite_id = star ? null : store.itemFavorites.add({ user_id: user.id, bank_id, item_id }).id;
    return { is_favorited: !star, favorite_id };
  });
  route.open('GET /question-banks/{bank_id}/items/favorites-status', ({ user, query }) => {
    const item_id = idsOf(query.item_ids);
    const stars = store.itemFavorites.where({ item_id, user_id: user?.id ?? 0 });
    const none = Object.fromEntries(item_id.map((id) => [id, null]));
    return { ...none, ...Object.fromEntries(stars.map((star) => [star.item_id, star.id])) };
  });
}

function noteRoutes({ route, store, banks }: Context) {
  const shown = ({ id, body, is_public, updated_at }: ItemNote) => ({ id, body, is_public, updated_at });

  route.open('GET /question-banks/{bank_id}/items/{item_id}/note', ({ user, params }) => {
    const note = store.itemNotes.first({ item_id: banks.item(user, params).id, user_id: user?.id ?? 0 });
    return { note: note ? shown(note) : null };
  });
  route('PUT /question-banks/{bank_id}/items/{item_id}/note', ({ user, params, body }) => {
    const { id: item_id, bank_id } = banks.item(user, params);
    const text = String(body.body ?? '');
    if (!text.trim()) refuse(400, '笔记不能为空');
    const before = store.itemNotes.first({ item_id, user_id: user.id });
    const is_public = typeof body.is_public === 'boolean' ? body.is_public : (before?.is_public ?? false);
    const note = { user_id: user.id, bank_id, item_id, body: text, is_public, updated_at: now() };
    const kept = (before && store.itemNotes.change(before.id, note)) ?? store.itemNotes.add(note);
    return { note: shown(kept) };
  });
  route('DELETE /question-banks/{bank_id}/items/{item_id}/note', ({ user, params }) => {
    store.itemNotes.removeWhere({ item_id: banks.item(user, params).id, user_id: user.id });
    return { success: true };
  });

  route.open('GET /question-banks/{bank_id}/items/notes-status', ({ user, query }) => {
    const notes = store.itemNotes.where({ item_id: idsOf(query.item_ids), user_id: user?.id ?? 0 });
    return Object.fromEntries(notes.map(({ item_id, body }) => [item_id, body]));
  });
  route.open('GET /question-banks/{bank_id}/items/notes', ({ user, params, query, origin }) => {
    const mine = { user_id: user?.id ?? 0, bank_id: banks.seen(user, params.bank_id).id };
    const notes = store.itemNotes.where(mine, { by: 'updated_at', newest: true, ...sliceOf(query) });
    const items = store.bankItems.where({ id: notes.map(({ item_id }) => item_id) });
    const noted = notes.flatMap((note): NotedQuestionItem[] => {
      const item = items.find(({ id }) => id === note.item_id);
      return item ? [{ item: shownItem(item, origin), note: shown(note) }] : [];
    });
    return { items: noted, total: store.itemNotes.count(mine) };
  });
  route.open('GET /question-banks/{bank_id}/items/{item_id}/public-notes', ({ user, params, query }) => {
    const { id: item_id } = banks.item(user, params);
    const notes = store.itemNotes
      .where({ item_id, is_public: true }, { by: 'updated_at', newest: true })
      .filter(({ user_id }) => user_id !== user?.id);
    const { offset, limit } = sliceOf(query, 20);
    const authors = store.users.where({ id: notes.map(({ user_id }) => user_id) });
    const items = notes.slice(offset, offset + limit).flatMap((note): PublicQuestionNote[] => {
      const author = authors.find(({ id }) => id === note.user_id);
      if (!author) return [];
      const { id, nickname, user_displayid } = author;
      return [
        {
          id: note.id,
          body: note.body,
          updated_at: note.updated_at,
          author: { id, nickname, user_displayid },
        },
      ];
    });
    return { items, total: notes.length };
  });
}

function fileRoutes({ route, store, files, banks, helpers }: Context) {
  type Wish = Record<string, unknown>;
  /** `show_answer` and `show_explanation` are left out where the whole question is wanted. */
  async function download(user: User | null, bank: Bank, wish: Wish, origin: string) {
    const { question_type, difficulty, knowledge_point_id, scope, item_ids } = wish as Record<string, string>;
    const kinds: Record<string, () => number[]> = {
      wrong: () => itemsToReview(store, user, bank, 'wrong'),
      favorite: () => itemsToReview(store, user, bank, 'favorite'),
      selected: () => idsOf(item_ids),
    };
    const ids = kinds[scope ?? 'all']?.();
    const chosen = ids && new Set(ids);
    const { items } = findItems(store, bank, { question_type, difficulty, knowledge_point_id });
    const asked = items.filter(({ id }) => !chosen || chosen.has(id));
    const withAnswer = String(wish.show_answer) !== 'false';
    const withExplanation = String(wish.show_explanation) !== 'false';
    const questions = draftsOf(store, bank, asked).map((question) =>
      onPaper(withAddresses(question, origin), withAnswer, withExplanation),
    );
    const { title, description } = bank;
    const printed = { title, description, questions };
    return new FileAnswer(
      await helpers.ask(user?.id ?? 'guest', 'printQuestions', printed, String(wish.format), files.folder),
    );
  }
  route.open('GET /question-banks/{bank_id}/items/export', ({ user, params, query, origin }) =>
    download(user, banks.seen(user, params.bank_id), query, origin),
  );
  route.open('POST /question-banks/{bank_id}/items/export', ({ user, params, body, origin }) =>
    download(user, banks.seen(user, params.bank_id), { scope: 'selected', ...body }, origin),
  );

  route('GET /question-banks/{bank_id}/items/import-template', async ({ user, query }) => {
    const format = query.fmt === 'csv' ? 'csv' : 'xlsx';
    return new FileAnswer(await helpers.ask(user.id, 'importTemplate', format));
  });
  route('POST /question-banks/{bank_id}/items/import-file', async ({ user, params, upload }) => {
    const bank = banks.own(user, params.bank_id);
    const { drafts, errors } = await helpers.ask(user.id, 'readQuestions', (await upload()).file);
    return { count: addQuestions(store, bank, drafts).length, errors };
  });
}
