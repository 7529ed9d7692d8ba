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

const toCents = (score: number) => Math.round(score * 100) / 100;
export const totalOf = (items: { score: number }[]) =>
  toCents(items.reduce((sum, { score }) => sum + score, 0));

export const paperItems = (items: Item[], scoreOf = (item: Item) => questionPoints(item.question_type)) =>
  items.map(
    (item, place): PaperItem => ({
      id: place + 1,
      question_bank_item_id: item.id,
      section: questionTypeLabel(item.question_type),
      score: toCents(scoreOf(item)),
    }),
  );

/** Draws what the rules ask for and no question twice; the rule with the least to choose from draws first. */
export function drawItems(items: Item[], rules: ComposeRule[]): PaperItem[] {
  const fits = ({ question_type, difficulty }: ComposeRule, item: Item) =>
    (!question_type || item.question_type === question_type) &&
    (!difficulty || item.difficulty === difficulty);
  const choices = rules.map((rule, place) => ({
    rule,
    place,
    choice: shuffled(items.filter((item) => fits(rule, item))),
  }));
  const drawn = new Map<Item, number>();
  const byRule: Item[][] = [];
  for (const { rule, place, choice } of choices.sort(
    (one, other) => one.choice.length - other.choice.length,
  )) {
    const left = choice.filter((item) => !drawn.has(item));
    if (left.length < rule.count)
      refuse(400, `符合条件的题目不足：需要 ${rule.count} 道，仅有 ${left.length} 道`);
    byRule[place] = left.slice(0, rule.count);
    for (const item of byRule[place]) drawn.set(item, rule.score);
  }
  return paperItems(byRule.flat(), (item) => drawn.get(item) ?? 0);
}

/** One rule for each type of a mock exam, in the usual order of the types. */
export const mockRules = (counts: Sent): ComposeRule[] =>
  TYPE_KEYS.flatMap((question_type) => {
    const count = counts.count(question_type);
    return count ? { question_type, count, score: questionPoints(question_type) } : [];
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
