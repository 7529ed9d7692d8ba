import { sum } from '@/lib/sum';
import { nameOf as withoutNumber } from '../study/headings';
import { withoutAsides } from '../study/told';
import type { Section } from './section';

/** What goes by its name, alone or with its neighbours. */
export type Named = Pick<Section, 'title' | 'level' | 'size' | 'whole'>;

/** What is no chapter of its own, as a title page. */
export const SCRAP = 40;
/** A heading over more than this part of a document names the whole. */
export const WHOLE = 0.8;
const LONGEST_TITLE = 30;
export const OPENING = '导读';

const sizeOf = (group: Named[]) => sum(group.map(({ size }) => size));

/** Title pages differ from what stands below them. */
const kindOf = (one?: Named) => one && `${one.level} ${withoutNumber(one.title) === one.title}`;

/** "股东会特别决议" of "股东会特别决议（有限公司：代表三分之二以上表决权的股东通过）": a long title is its name alone. */
export const shortOf = (title: string) => (title.length > LONGEST_TITLE && withoutAsides(title)) || title;

/** A group goes by what stands over it, by what nearly all of it is, or by its parts: "正弦、余弦等". */
export function nameOf(written: Named[], scrap: number) {
  const group = written.map((one) => ({ ...one, title: shortOf(one.title) }));
  const over = group.find(({ whole }) => whole >= scrap) ?? group[0];
  if (over && over.whole > over.size) return over.title || OPENING;
  const parts = group.filter(({ size, title }) => size && title && title !== OPENING);
  const all = sizeOf(group);
  // Whoever begins with a scrap looks for its name.
  const isBegun = kindOf(parts[0]) === kindOf(parts[1]);
  const weighty = parts.filter(({ size }, place) => size >= SCRAP || (!place && isBegun));
  const names = [...new Set((sizeOf(weighty) > WHOLE * all ? weighty : parts).map(({ title }) => title))];
  const fitting = names.filter((_, place) => names.slice(0, place + 1).join('、').length <= LONGEST_TITLE);
  if (fitting.length === names.length) return names.join('、') || OPENING;
  const main = parts.find(({ size }) => size > WHOLE * all) ?? (fitting.length ? undefined : parts[0]);
  return main?.title ?? `${fitting.join('、')}等`;
}
