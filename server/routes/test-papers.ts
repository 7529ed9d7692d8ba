/*
 * Puts test papers together from the questions of a bank, then lists, changes, redraws and exports
 * them. Questions come from a hand-made choice, from rules, or from a pick by the server, and
 * `add` stores the paper in each of these cases. A paper keeps only question ids with section and
 * score, so `shown` and the export fetch the questions themselves when asked. Routes for one
 * stored paper start with `own`; those that make a paper or redraw one start from `banks.seen`.
 */
import type { Page } from '@/lib/api/call';
import type {
  ComposeRule,
  ErrorPronePaper,
  GeneratedPaper,
  MockPaper,
  TestPaper,
} from '@/lib/api/test-papers';
import { findItems } from '../banks/finding';
import {
  drawItems,
  ENOUGH_VERDICTS,
  fromEveryChapter,
  mockRules,
  mostAsked,
  paperItems,
  toCents,
  totalOf,
} from '../banks/papers';
import {
  DIFFICULTY_KEYS,
  draftsOf,
  onPaper,
  PRINTED_FORMATS,
  shownItem,
  TYPE_KEYS,
  withAddresses,
} from '../banks/questions';
import type { Bank, Paper, PaperItem } from '../banks/records';
import { examOn, hasResult } from '../banks/rounds';
import type { Context } from '../context';
import { gone, refuse } from '../refusal';
import { FileAnswer } from '../route';
import type { Sent } from '../sent';
import { type Shown, without } from '../shown';
import type { User } from '../store';

const STATUSES = ['draft', 'published', 'archived'];
const MOST_RULES = 100;

export function testPaperRoutes({ route, store, files, banks, exams, helpers }: Context) {
  // A paper of someone else gets the same answer as a missing one.
  const own = (user: User, id: number) => {
    const paper = store.papers.get(id);
    return paper?.user_id === user.id ? paper : gone('试卷不存在');
  };
  // The short form, without questions. It turns `hides_answers` into its opposite,
  // `show_answer_inline`, and gives the number of items in place of the list.
  const listed = (paper: Paper): Shown<TestPaper> => ({
    ...without(paper, 'user_id', 'items', 'rules', 'hides_answers'),
    show_answer_inline: !paper.hides_answers,
    bank_ids: [paper.bank_id],
    question_count: paper.items.length,
  });
  function shown(paper: Paper, origin: string): Shown<TestPaper> {
    const ids = paper.items.map((item) => item.question_bank_item_id);
    // Indexed by id so that the items keep the order of the paper, whatever order the store
    // returns.
    const questions = new Map(store.bankItems.where({ id: ids }).map((item) => [item.id, item]));
    const items = paper.items.map((item) => {
      const question = questions.get(item.question_bank_item_id);
      // A question that is no longer in the store leaves its item in place with null, so numbering
      // and scores don't shift.
      return { ...item, question: question ? shownItem(question, origin) : null };
    });
    const exam = examOn(store, paper);
    return {
      ...listed(paper),
      items,
      is_being_taken: exam !== undefined,
      seconds_left: exam ? exams.secondsLeft(exam) : null,
      has_result: hasResult(store, paper),
    };
  }
  // The order of the spread matters: `more` may replace the computed total, but never the owner,
  // the bank or the items.
  const add = (
    user: User,
    { id: bank_id }: Bank,
    items: PaperItem[],
    more: Partial<Paper> & { title: string },
  ) => store.papers.add({ total_score: totalOf(items), ...more, user_id: user.id, bank_id, items });

  route('GET /question-banks/papers')<Page<TestPaper>>(({ user, query }) => {
    const fields = {
      user_id: user.id,
      bank_id: query.id('bank_id'),
      status: query.choice('status', STATUSES),
    };
    const items = store.papers.where(fields, { newest: true, ...query.slice(20) }).map(listed);
    // Counted with the same fields but without the slice, so the total covers all pages.
    return { items, total: store.papers.count(fields) };
  });
  route('POST /question-banks/papers')<TestPaper>(({ user, body, origin }) => {
    const bank = banks.seen(user, body.id('bank_id') ?? 0);
    const title = body.text('title') || refuse(400, '请填写试卷标题');
    // A total of 0 counts as none. It only matters for questions chosen by hand; with rules the
    // total is the sum of the drawn items.
    const total_score = body.amount('total_score') || undefined;
    // Anything but `manual`, also a missing mode, means rules, and `rulesOf` then refuses an empty
    // list.
    const byHand = body.choice('mode', ['manual', 'rules']) === 'manual';
    const rules = byHand ? [] : rulesOf(body);
    const items = byHand
      ? chosenItems(bank, body.ids('item_ids'), total_score)
      : drawItems(allOf(bank), rules);
    const paper = add(user, bank, items, {
      title,
      description: body.text('description'),
      compose_mode: byHand ? 'manual' : 'rules',
      rules,
      duration_minutes: body.count('duration_minutes') || null,
      hides_answers: true,
    });
    return shown(paper, origin);
  });
  const allOf = (bank: Bank) => findItems(store, bank, {}).items;
  /** Questions that were picked by hand share the total evenly. */
  function chosenItems({ id: bank_id }: Bank, ids: number[], total?: number) {
    // The bank is part of the condition, so ids from other banks drop out silently and the paper
    // can be shorter than the list that was sent.
    const items = store.bankItems.where({ bank_id, id: ids });
    if (!items.length) refuse(400, '请至少勾选 1 道题');
    // In whole cents, so that the parts add up to it.
    const upTo = (place: number) => toCents(((total ?? 0) * place) / items.length);
    return paperItems(items, total ? (_, place) => upTo(place + 1) - upTo(place) : undefined);
  }

  route('GET /question-banks/papers/{paper_id}')<TestPaper>(({ user, params, query, origin }) => {
    const paper = own(user, params.paper_id);
    // Only an explicit false gives the short form; without the flag the questions come along.
    return query.flag('include_items') === false ? listed(paper) : shown(paper, origin);
  });
  route('PUT /question-banks/papers/{paper_id}')<TestPaper>(({ user, params, body, origin }) => {
    const paper = own(user, params.paper_id);
    // An empty title turns into undefined, so it can't be stored as the new title.
    const changes = {
      title: body.text('title') || undefined,
      description: body.text('description'),
      status: body.choice('status', STATUSES),
      duration_minutes: body.numberOrNone('duration_minutes'),
    };
    return shown(store.papers.change(paper.id, changes) ?? paper, origin);
  });
  route('DELETE /question-banks/papers/{paper_id}')(({ user, params }) => {
    store.papers.remove(own(user, params.paper_id).id);
    return { success: true };
  });
  route('POST /question-banks/papers/{paper_id}/regenerate')<TestPaper>(({ user, params, origin }) => {
    const paper = own(user, params.paper_id);
    // Papers made by hand were stored with an empty list of rules, so there is nothing to draw
    // from again.
    if (paper.compose_mode !== 'rules') refuse(409, '只有规则组卷的试卷可以重新抽题');
    // Owning the paper isn't enough: the bank must still be open to the user, as new questions are
    // taken from it.
    const items = drawItems(allOf(banks.seen(user, paper.bank_id)), paper.rules);
    return store.together(() => {
      // The earlier rounds had other questions: they stay in the history, but no longer belong to this paper.
      const practice_mode = `exam_${paper.id}`;
      // For paper 12, `exam_12` becomes `exam_12_before`, which a search for the exact name no
      // longer finds. A round that was still running is closed with its last update as the end; a
      // finished one keeps its own. `shown` comes after this, so it reads the exam state from the
      // changed rounds.
      for (const { id, finished_at, updated_at } of store.rounds.where({ user_id: user.id, practice_mode }))
        store.rounds.change(id, {
          practice_mode: `${practice_mode}_before`,
          finished_at: finished_at ?? updated_at,
        });
      return shown(store.papers.change(paper.id, { items }) ?? paper, origin);
    });
  });

  route('GET /question-banks/papers/{paper_id}/export')<FileAnswer>(
    async ({ user, params, query, origin }) => {
      const paper = own(user, params.paper_id);
      const { title, description, items, bank_id } = paper;
      // Only the teacher's copy has the answers.
      const forTeachers = query.choice('mode', ['student', 'teacher']) === 'teacher';
      // Only the copy with answers is held back during an exam; the student's copy can be had at
      // any time.
      if (forTeachers && examOn(store, paper)) refuse(409, '模考进行中，交卷后才能下载教师版');
      const kept = store.bankItems.where({ id: items.map((item) => item.question_bank_item_id) });
      const drafts = draftsOf(store, { id: bank_id }, kept);
      const questions = items.flatMap(({ question_bank_item_id, section, score }) => {
        // `drafts` is read by the position of the question in `kept`, so both lists must have the
        // same order and length. For a question that is gone findIndex gives -1, the draft is
        // undefined and the item is left out of the print.
        const draft = drafts[kept.findIndex(({ id }) => id === question_bank_item_id)];
        return draft
          ? { ...onPaper(withAddresses(draft, origin), forTeachers, forTeachers), section, score }
          : [];
      });
      const format = query.choice('format', PRINTED_FORMATS) ?? refuse(400, '请选择格式');
      const name = `${title}（${forTeachers ? '教师版' : '学生版'}）`;
      const printed = { title, description, questions };
      return new FileAnswer(
        await helpers.ask(user.id, 'printQuestions', name, printed, format, files.folder),
      );
    },
  );

  route('POST /question-banks/{bank_id}/papers/generate-mock')<MockPaper>(({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    const rules = mockRules(body.part('question_type_counts'), body.part('question_type_scores'));
    // No rules means that no type was given a usable count, and then no paper is stored.
    if (!rules.length) refuse(400, '请至少选择 1 道题');
    // The same values go into the paper and into the answer, so the client sees the defaults that
    // were used. A duration of 0 becomes 45, while a pass score of 0 stays.
    const settings = {
      duration_minutes: body.count('duration_minutes') || 45,
      pass_score: body.amount('pass_score') ?? 0,
      show_answer_inline: body.flag('show_answer_inline') ?? false,
    };
    const title = `${bank.title} - 模拟考试`;
    const paper = add(user, bank, drawItems(allOf(bank), rules), {
      title,
      compose_mode: 'rules',
      rules,
      duration_minutes: settings.duration_minutes,
      pass_score: settings.pass_score,
      hides_answers: !settings.show_answer_inline,
    });
    return { test_paper_id: paper.id, item_count: paper.items.length, ...settings };
  });

  /** A paper of questions that the server picks; nothing is kept where none fits. */
  function picked(user: User, bank: Bank, name: string, questions: ReturnType<typeof allOf>) {
    const items = paperItems(questions);
    // With no items `add` isn't called, and the answer has a null id and a count of 0.
    const paper = items.length ? add(user, bank, items, { title: `${bank.title} - ${name}` }) : null;
    return { test_paper_id: paper?.id ?? null, item_count: items.length };
  }
  route('POST /question-banks/{bank_id}/papers/generate-high-freq')<GeneratedPaper>(
    ({ user, params, body }) => {
      const bank = banks.seen(user, params.bank_id);
      // The ratio is at most 1, and a missing one or 0 becomes 0.35: 0.2 stays, 3 becomes 1.
      return picked(
        user,
        bank,
        '高频考点卷',
        mostAsked(allOf(bank), Math.min(body.amount('ratio') || 0.35, 1)),
      );
    },
  );
  route('POST /question-banks/{bank_id}/papers/generate-slim')<GeneratedPaper>(({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    return picked(user, bank, '精简卷', fromEveryChapter(allOf(bank), body.count('target_count') || 50));
  });
  route('POST /question-banks/{bank_id}/papers/generate-error-prone')<ErrorPronePaper>(
    ({ user, params, body }) => {
      const bank = banks.seen(user, params.bank_id);
      const { id: bank_id } = bank;
      // Verdicts are counted over the whole bank, not just those of this user. `cold_start` lets
      // the client tell too little data from a bank in which no question qualifies, which also
      // gives a null id.
      if (store.lastVerdicts.count({ bank_id }) < ENOUGH_VERDICTS)
        return { test_paper_id: null, item_count: 0, cold_start: true };
      const wrong = store.lastVerdicts.countBy('item_id', { bank_id, is_correct: false });
      // Questions never answered wrong are missing from `wrong` and drop out, the rest go from
      // most to fewest: with 2 wrong for question 5 and 7 for question 8, the order is 8, 5.
      // Starting from `allOf` also leaves out verdicts on questions it doesn't return.
      const questions = allOf(bank)
        .filter(({ id }) => wrong.has(id))
        .sort((one, other) => (wrong.get(other.id) ?? 0) - (wrong.get(one.id) ?? 0))
        .slice(0, body.count('target_count') || 50);
      return { ...picked(user, bank, '易错题卷', questions), cold_start: false };
    },
  );
}

function rulesOf(body: Sent): ComposeRule[] {
  // A count that is missing or 0 becomes 1, so each rule asks for at least one question. Type and
  // difficulty may both stay open.
  const rules = body.parts('rules', MOST_RULES).map((rule) => ({
    question_type: rule.choice('question_type', TYPE_KEYS),
    difficulty: rule.choice('difficulty', DIFFICULTY_KEYS),
    count: rule.count('count') || 1,
    score: rule.amount('score') ?? 0,
  }));
  return rules.length ? rules : refuse(400, '请至少添加 1 条规则');
}
