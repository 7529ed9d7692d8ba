import { grouped } from '@/lib/grouped';
import { meantBy } from '../calendar/understanding';
import type { Skill, Turn } from '../turn';

const CLAUSE = /[，,。；;！!\n]+/;

/** "周四要开会" and "2月5号到12号过年" only tell why something else is called off. */
const WANTS = /提醒|[帮给替叫]我|[加排记]|再|[复补]习|[学背做练刷写读听](?!校)/;
/** Whether a clause by itself wants something new, or something of what stands there. */
function kindOf(turn: Turn) {
  const meant = meantBy(turn);
  if (!meant || !('told' in meant)) return;
  const has = (is: string) => meant.told.parts.some((part) => part.is === is);
  if (/remind|add/.test(meant.does) && has('thing') && has('then') && WANTS.test(turn.message)) return 'new';
  if (meant.does === 'change' && has('wrong')) return 'old';
}

/** What a message wants of what stands there, and what it wants beside that, as if each had been said alone. */
function apart(turn: Turn): Turn[] {
  const clauses = turn.message.split(CLAUSE).filter(Boolean);
  if (clauses.length < 2) return [];
  const of = grouped(clauses, (message) => kindOf({ ...turn, message }));
  const [old, news] = [of.get('old'), of.get('new')];
  if (!old || !news || of.has(undefined)) return [];
  return [old, news].map((own) => ({ ...turn, message: own.join('，') }));
}

/** "明天的英语取消，再加一个周六上午的模拟考": changes the calendar, and offers something new for it. */
export const several = (skills: Skill[]): Skill => ({
  tool: 'plan_study',
  fits: (turn) => apart(turn).length > 0,
  async reply(turn) {
    const replies = apart(turn).map((one) => skills.find(({ fits }) => fits(one))?.reply(one) ?? []);
    return (await Promise.all(replies)).flat();
  },
});
