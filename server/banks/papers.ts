import type { ComposeRule } from '@/lib/api/test-papers';
import { grouped } from '@/lib/grouped';
import { questionPoints, questionTypeLabel } from '@/lib/practice/questions';
import { shuffled } from '@/lib/shuffled';
import { refuse } from '../refusal';
import type { Sent } from '../sent';
import { TYPE_KEYS } from './questions';
import type { Item, PaperItem } from './records';

/** An error-prone paper needs to know how learners did on a bank. */
export const ENOUGH_VERDICTS = 20;

export const toCents = (score: number) => Math.round(score * 100) / 100;
export const totalOf = (items: { score: number }[]) =>
  toCents(items.reduce((sum, { score }) => sum + score, 0));

/** Questions on one text begin with it: they stay together, in their order. */
const withTheirText = (items: Item[]) =>
  [...grouped(items, ({ id, question }) => /^.+?(?=<br>)/.exec(question)?.[0] ?? id).values()].flatMap(
    (together) => together.toSorted((one, other) => one.id - other.id),
  );

/** The questions of a paper, those of one type together. */
export const paperItems = (
  items: Item[],
  scoreOf: (item: Item, place: number) => number = ({ question_type }) => questionPoints(question_type),
) =>
  [...grouped(items, ({ question_type }) => question_type).values()].flatMap(withTheirText).map(
    (item, place): PaperItem => ({
      id: place + 1,
      question_bank_item_id: item.id,
      section: questionTypeLabel(item.question_type),
      score: toCents(scoreOf(item, place)),
    }),
  );

/** Draws what the rules ask for and no question twice, wherever there is a way to meet all of them. */
export function drawItems(items: Item[], rules: ComposeRule[]): PaperItem[] {
  const mixed = shuffled(items);
  const fits = (item: Item, { question_type, difficulty }: ComposeRule) =>
    (!question_type || item.question_type === question_type) &&
    (!difficulty || item.difficulty === difficulty);
  const drawnBy = new Map<Item, ComposeRule>();
  const reached = new Map<ComposeRule, number>();

  function takeFree(rule: ComposeRule) {
    for (let place = reached.get(rule) ?? 0; place < mixed.length; place++) {
      const item = mixed[place] as Item;
      if (drawnBy.has(item) || !fits(item, rule)) continue;
      drawnBy.set(item, rule);
      reached.set(rule, place + 1);
      return true;
    }
    reached.set(rule, mixed.length);
    return false;
  }
  /** With none left for it, a rule takes one from another that can draw a further one in its place. */
  function draw(rule: ComposeRule, asked: Set<ComposeRule>): boolean {
    if (takeFree(rule)) return true;
    asked.add(rule);
    for (const [item, other] of drawnBy) {
      if (asked.has(other) || !fits(item, rule) || !draw(other, asked)) continue;
      drawnBy.set(item, rule);
      return true;
    }
    return false;
  }

  const choice = new Map(rules.map((rule) => [rule, items.filter((item) => fits(item, rule)).length]));
  // Those with the least to choose from go first, so that few have to give way.
  for (const rule of rules.toSorted((one, other) => (choice.get(one) ?? 0) - (choice.get(other) ?? 0)))
    for (let count = 0; count < rule.count; count++)
      if (!draw(rule, new Set())) refuse(400, `符合条件的题目不足：需要 ${rule.count} 道，仅有 ${count} 道`);
  const drawn = grouped(drawnBy, ([, rule]) => rule);
  return paperItems(
    rules.flatMap((rule) => drawn.get(rule)?.map(([item]) => item) ?? []),
    (item) => drawnBy.get(item)?.score ?? 0,
  );
}

/** One rule for each type of a mock exam, in the usual order of the types. */
export const mockRules = (counts: Sent, scores: Sent): ComposeRule[] =>
  TYPE_KEYS.flatMap((question_type) => {
    const count = counts.count(question_type);
    const score = scores.amount(question_type) ?? questionPoints(question_type);
    return count ? { question_type, count, score } : [];
  });

/** The questions on the points that a bank asks for most often. */
export function mostAsked(items: Item[], ratio: number) {
  const asked = new Map<number, number>();
  for (const point of items.flatMap((item) => item.knowledge_point_ids))
    asked.set(point, (asked.get(point) ?? 0) + 1);
  return items
    .map((item) => ({ item, most: Math.max(0, ...item.knowledge_point_ids.map((id) => asked.get(id) ?? 0)) }))
    .sort((one, other) => other.most - one.most)
    .slice(0, Math.ceil(items.length * ratio))
    .map(({ item }) => item);
}

/** A smaller bank of the same make-up: the first question of every chapter, then every second one. */
export function fromEveryChapter(items: Item[], count: number) {
  const chapters = [...grouped(items, ({ group_id }) => group_id).values()];
  const longest = Math.max(0, ...chapters.map(({ length }) => length));
  return Array.from({ length: longest }, (_, place) => chapters.flatMap((chapter) => chapter[place] ?? []))
    .flat()
    .slice(0, count);
}
