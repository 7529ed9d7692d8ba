import type { ComposeRule, TestPaper } from '@/lib/api/test-papers';
import { findItems } from '../banks/finding';
import {
  drawItems,
  ENOUGH_VERDICTS,
  fromEveryChapter,
  mockRules,
  mostAsked,
  paperItems,
  totalOf,
} from '../banks/papers';
import { draftsOf, onPaper, shownItem, withAddresses } from '../banks/questions';
import type { Bank, Paper, PaperItem } from '../banks/records';
import type { Context } from '../context';
import { FileAnswer, gone, refuse, sliceOf } from '../route';
import { now, type User } from '../store';

const STATUSES = ['draft', 'published', 'archived'];
const positive = (value: unknown) => Math.max(0, Number(value) || 0);

export function testPaperRoutes({ route, store, files, banks, helpers }: Context) {
  const own = (user: User, id: number) => {
    const paper = store.papers.get(id);
    return paper?.user_id === user.id ? paper : gone('试卷不存在');
  };
  const listed = ({ items, rules: _, user_id: __, ...paper }: Paper): TestPaper => ({
    ...paper,
    bank_ids: [paper.bank_id],
    question_count: items.length,
  });
  function shown(paper: Paper, origin: string): TestPaper {
    const ids = paper.items.map((item) => item.question_bank_item_id);
    const questions = new Map(store.bankItems.where({ id: ids }).map((item) => [item.id, item]));
    const items = paper.items.map((item) => {
      const question = questions.get(item.question_bank_item_id);
      return { ...item, question: question ? shownItem(question, origin) : null };
    });
    return { ...listed(paper), items };
  }
  const add = (
    user: User,
    { id: bank_id }: Bank,
    items: PaperItem[],
    more: Partial<Paper> & { title: string },
  ) =>
    store.papers.add({
      description: '',
      status: 'published',
      compose_mode: 'manual',
      rules: [],
      total_score: totalOf(items),
      duration_minutes: null,
      pass_score: 0,
      show_answer_inline: false,
      ...more,
      user_id: user.id,
      bank_id,
      items,
      created_at: now(),
    });

  route('GET /question-banks/papers', ({ user, query }) => {
    const fields = {
      user_id: user.id,
      bank_id: Number(query.bank_id) || undefined,
      status: query.status ? String(query.status) : undefined,
    };
    const slice = sliceOf(query, 20);
    const items = store.papers.where(fields, { newest: true, ...slice }).map(listed);
    return { items, total: store.papers.count(fields), ...slice };
  });
  route('POST /question-banks/papers', ({ user, body, origin }) => {
    const bank = banks.seen(user, Number(body.bank_id));
    const title = String(body.title ?? '').trim() || refuse(400, '请填写试卷标题');
    const total_score = positive(body.total_score) || undefined;
    const byHand = body.mode === 'manual';
    const rules = byHand ? [] : rulesOf(body.rules);
    const items = byHand ? chosenItems(bank, body.item_ids, total_score) : drawItems(allOf(bank), rules);
    const paper = add(user, bank, items, {
      title,
      description: String(body.description ?? '').trim(),
      compose_mode: byHand ? 'manual' : 'rules',
      rules,
      total_score: total_score ?? totalOf(items),
      duration_minutes: positive(body.duration_minutes) || null,
    });
    return shown(paper, origin);
  });
  const allOf = (bank: Bank) => findItems(store, bank, {}).items;
  /** Questions that were picked by hand share the total evenly. */
  function chosenItems({ id: bank_id }: Bank, ids: unknown, total?: number) {
    const items = store.bankItems.where({ bank_id, id: Array.isArray(ids) ? ids.map(Number) : [] });
    if (!items.length) refuse(400, '请至少勾选 1 道题');
    return paperItems(items, total ? () => total / items.length : undefined);
  }

  route('GET /question-banks/papers/{paper_id}', ({ user, params, query, origin }) => {
    const paper = own(user, params.paper_id);
    return query.include_items === 'false' ? listed(paper) : shown(paper, origin);
  });
  route('PUT /question-banks/papers/{paper_id}', ({ user, params, body, origin }) => {
    const paper = own(user, params.paper_id);
    const text = (value: unknown) => (value === undefined ? undefined : String(value).trim());
    const changes = {
      title: text(body.title) || undefined,
      description: text(body.description),
      status: STATUSES.find((status) => status === body.status),
      duration_minutes:
        body.duration_minutes === undefined ? undefined : positive(body.duration_minutes) || null,
    };
    return shown(store.papers.change(paper.id, changes) ?? paper, origin);
  });
  route('DELETE /question-banks/papers/{paper_id}', ({ user, params }) => {
    store.papers.remove(own(user, params.paper_id).id);
    return { success: true };
  });
  route('POST /question-banks/papers/{paper_id}/regenerate', ({ user, params, origin }) => {
    const paper = own(user, params.paper_id);
    if (paper.compose_mode !== 'rules') refuse(409, '只有规则组卷的试卷可以重新抽题');
    const items = drawItems(allOf(banks.seen(user, paper.bank_id)), paper.rules);
    return shown(store.papers.change(paper.id, { items }) ?? paper, origin);
  });

  route('GET /question-banks/papers/{paper_id}/export', async ({ user, params, query, origin }) => {
    const { title, description, items, bank_id } = own(user, params.paper_id);
    // Whatever doesn't ask for the teacher's copy gets no answers.
    const forTeachers = query.mode === 'teacher';
    const kept = store.bankItems.where({ id: items.map((item) => item.question_bank_item_id) });
    const drafts = draftsOf(store, { id: bank_id }, kept);
    const questions = items.flatMap(({ question_bank_item_id, section, score }) => {
      const draft = drafts[kept.findIndex(({ id }) => id === question_bank_item_id)];
      return draft
        ? { ...onPaper(withAddresses(draft, origin), forTeachers, forTeachers), section, score }
        : [];
    });
    const printed = { title, description, questions };
    return new FileAnswer(
      await helpers.ask(user.id, 'printQuestions', printed, String(query.format), files.folder),
    );
  });

  route('POST /question-banks/{bank_id}/papers/generate-mock', ({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    const rules = mockRules({ ...(body.question_type_counts as object) });
    if (!rules.length) refuse(400, '请至少选择 1 道题');
    const settings = {
      duration_minutes: positive(body.duration_minutes) || 45,
      pass_score: positive(body.pass_score),
      show_answer_inline: body.show_answer_inline === true,
    };
    const title = `${bank.title} - 模拟考试`;
    const paper = add(user, bank, drawItems(allOf(bank), rules), {
      title,
      compose_mode: 'rules',
      rules,
      ...settings,
    });
    return { test_paper_id: paper.id, item_count: paper.items.length, ...settings };
  });

  /** A paper of questions that the server picks; nothing is kept where none fits. */
  function picked(user: User, bank: Bank, name: string, questions: ReturnType<typeof allOf>) {
    const items = paperItems(questions);
    const paper = items.length ? add(user, bank, items, { title: `${bank.title} - ${name}` }) : null;
    return { test_paper_id: paper?.id ?? null, item_count: items.length };
  }
  route('POST /question-banks/{bank_id}/papers/generate-high-freq', ({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    return picked(
      user,
      bank,
      '高频考点卷',
      mostAsked(allOf(bank), Math.min(positive(body.ratio) || 0.35, 1)),
    );
  });
  route('POST /question-banks/{bank_id}/papers/generate-slim', ({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    return picked(user, bank, '精简卷', fromEveryChapter(allOf(bank), positive(body.target_count) || 50));
  });
  route('POST /question-banks/{bank_id}/papers/generate-error-prone', ({ user, params, body }) => {
    const bank = banks.seen(user, params.bank_id);
    const { id: bank_id } = bank;
    if (store.lastVerdicts.count({ bank_id }) < ENOUGH_VERDICTS)
      return { test_paper_id: null, item_count: 0, cold_start: true };
    const wrong = store.lastVerdicts.countBy('item_id', { bank_id, is_correct: false });
    const questions = allOf(bank)
      .filter(({ id }) => wrong.has(id))
      .sort((one, other) => (wrong.get(other.id) ?? 0) - (wrong.get(one.id) ?? 0))
      .slice(0, positive(body.target_count) || 50);
    return { ...picked(user, bank, '易错题卷', questions), cold_start: false };
  });
}

function rulesOf(sent: unknown): ComposeRule[] {
  const rules = Array.isArray(sent) ? sent : [];
  if (!rules.length) refuse(400, '请至少添加 1 条规则');
  return rules.map((rule: Partial<ComposeRule>) => ({
    question_type: rule.question_type ? String(rule.question_type) : undefined,
    difficulty: rule.difficulty ? String(rule.difficulty) : undefined,
    count: Math.max(1, Math.trunc(Number(rule.count)) || 1),
    score: positive(rule.score),
  }));
}
