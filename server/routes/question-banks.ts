/*
 * Lists question banks, shows or deletes one, and reports its chapters and how its questions are
 * spread over types and knowledge points. The reading routes with a bank id first pass it to
 * banks.seen together with the user and go on with the bank that this returns. The figures are
 * counted from the stored questions on each request. The last route leads from a generated quiz to
 * its bank.
 */
import type { Page } from '@/lib/api/call';
import type {
  KnowledgeDistribution,
  QuestionBank,
  QuestionBankGroup,
  QuestionTypeStat,
} from '@/lib/api/question-banks';
import type { QuizRoutingMeta } from '@/lib/api/study-items';
import { grouped } from '@/lib/grouped';
import type { Context } from '../context';
import { gone, refuse } from '../refusal';

export function questionBankRoutes({ route, store, banks }: Context) {
  route.open('GET /question-banks')<Page<QuestionBank>>(({ user, query, origin }) => {
    const isMarket = query.flag('include_public') || query.flag('is_public');
    const wanted = {
      user_id: query.id('creator_user_id'),
      category_id: query.id('category_id'),
      subcategory_id: query.id('subcategory_id'),
    };
    // The keyword and the filters apply to the market only. Otherwise users get their own banks,
    // and a visitor who isn't signed in gets an empty list.
    const found = isMarket ? banks.market(query.text('keyword') ?? '', wanted) : user ? banks.of(user) : [];
    const { offset, limit } = query.slice(50);
    const show = isMarket ? banks.offered : banks.listed;
    // The total is taken before the cut: with 120 found, offset 100 and limit 50, the page holds
    // 20 items and the total is still 120.
    return { items: show(found.slice(offset, offset + limit), user, origin), total: found.length };
  });
  route.open('GET /question-banks/{bank_id}')<QuestionBank>(({ user, params, origin }) =>
    banks.shown(banks.seen(user, params.bank_id), user, origin),
  );
  route('DELETE /question-banks/{bank_id}')(({ user, params }) => {
    banks.removeOwn(user, params.bank_id);
    return { success: true };
  });
  route.open('GET /question-banks/{bank_id}/groups')<{ tree: QuestionBankGroup[] }>(({ user, params }) => ({
    tree: banks.chapters(banks.seen(user, params.bank_id)),
  }));
  route.open('GET /question-banks/{bank_id}/question-type-stats')<{ stats: QuestionTypeStat[] }>(
    ({ user, params }) => {
      const { id: bank_id } = banks.seen(user, params.bank_id);
      const counts = store.bankItems.countBy('question_type', { bank_id });
      return { stats: [...counts].map(([question_type, count]) => ({ question_type, count })) };
    },
  );

  route.open('GET /question-banks/{bank_id}/knowledge-points/distribution-by-group')<KnowledgeDistribution>(
    ({ user, params }) => {
      const { id: bank_id } = banks.seen(user, params.bank_id);
      const titles = new Map(store.knowledgePoints.where({ bank_id }).map(({ id, title }) => [id, title]));
      const asked = store.bankItems.pick({ bank_id }, ['group_id', 'knowledge_point_ids']);
      // The questions are read once and grouped in memory, so the chapters need no query each.
      // Those outside any chapter are found under null.
      const inside = grouped(asked, ({ group_id }) => group_id);
      const itemsOf = (chapter: number | null) => inside.get(chapter) ?? [];
      const pointsOf = (list: typeof asked) => {
        // A question counts once for each of its points: lists of 1, 2 and of 2 give one for point
        // 1 and two for point 2. The counts can therefore add up to more than the number of
        // questions.
        const counted = grouped(
          list.flatMap((item) => item.knowledge_point_ids),
          (id) => id,
        );
        return {
          knowledge_points: [...counted]
            .map(([id, { length }]) => ({ id, title: titles.get(id) ?? '', question_count: length }))
            .sort((one, other) => one.id - other.id),
          no_knowledge_point_count: list.filter((item) => !item.knowledge_point_ids.length).length,
        };
      };
      return {
        groups: store.bankGroups.where({ bank_id }).map(({ id, parent_id, title }) => {
          // These are the questions directly in the chapter. Those of its subchapters aren't added
          // in; parent_id lets the reader sum them up.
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
  route.open('GET /study/contents/{id}/quiz-routing')<QuizRoutingMeta>(({ user, params }) => {
    const bank = store.banks.first({ content_id: params.id });
    // It is gone only when both the bank and the content are missing. Content without a bank is
    // answered with a null bank_id.
    if (!bank && !store.contents.get(params.id)) gone('这份练习已被删除');
    // Whoever reads a channel practises its quizzes, which keep their answers, once they have signed in.
    if (bank && !user && !banks.find(user, bank.id)) refuse(401, '请先登录');
    return { bank_id: bank ? banks.seen(user, bank.id).id : null, group_id: null };
  });
}
