import { isAt } from '../calendar/changes';
import { type Slots, saysWhen, whichIn } from '../calendar/slots';
import { entriesIn, nameOf } from '../calendar/standing';
import { timesIn } from '../calendar/times';
import { meantBy } from '../calendar/understanding';
import type { ChatCard, Entry } from '../records';
import { knownIn } from '../subject';
import type { Part, Skill } from '../turn';
import { toRemove } from './changing';
import { declined, inWords, TO_WRITE } from './reminding';

const HAS_NONE = '这次对话里没有从日历拿掉过什么，不用恢复，都还在。';
const SAY_AGAIN = '想取消的是哪天的，再说一次，比如“周五的取消”。';

const STAYS = /留[着下]|保留|还是?要|要的/;
/** What is said around the name of what is to stay: "刚才删的急救还是要的" */
const BESIDE_NAME =
  /刚[才刚]?|删掉?|取消|[拿去]掉|还是|留[着下]|保留|[那这几]?[个条些]|不是|[先都就我也别把要的了吧呢啊]|[^\p{L}\p{N}]/gu;
const isWritten = ({ status }: ChatCard) => status === 'confirmed';
const NOT_THEN = /不是[^\s，,。]{0,3}$/;
/** "我说的是7号": that was to go, and nothing else. */
const ONLY_THEN = /只(?!恢复|[要保]?留)|^是|是说|[说，,\s]的?是|就取消/;

/** Puts back what was changed or called off: "改回去", "遛狗还是加回来吧". What was only written is taken away once that was agreed to. */
export const undoing: Skill = {
  tool: 'plan_study',
  fits: (turn) => meantBy(turn)?.does === 'undo',
  reply({ message, proposed, isOfProposed, earlier, offers, standing, done }) {
    const isNamed = ({ title, subject }: Entry) => !!knownIn(message, `${title}\n${subject}`, 2);
    const named = done.filter(({ did: { removed, added } }) => [...removed, ...added].some(isNamed));
    // What was only shown is declined, or gives way to what was offered before it.
    const isToStay = STAYS.test(message);
    // "练口语就这样留着吧", after it was moved, is no wish to move it back.
    const kept = isToStay ? standing.filter(isWritten).flatMap(entriesIn).filter(isNamed) : [];
    const isWanted =
      !kept.length &&
      (named.some(({ did }) => did.removed.length) || (named.length && !proposed?.instead_of));
    if (isOfProposed && proposed?.status === 'pending' && !isWanted) {
      const open = offers.filter((one) => one.status === 'pending' && one.reply_id === proposed.reply_id);
      const own = open.filter(({ card_data }) => !!knownIn(message, String(card_data.question ?? ''), 2));
      if (!earlier) return declined(own.length ? own : [proposed]);
      return [
        { say: inWords(entriesIn(earlier)) + TO_WRITE },
        { card: earlier.card_type, data: earlier.card_data, instead: proposed },
      ];
    }
    if (kept.length) return [{ say: `${inWords(kept)}还在日历里，没有动。` }];
    // "急救还是要的", which never went: nothing else comes back in its place.
    const other = isToStay && !named.length ? message.replace(BESIDE_NAME, '') : '';
    if (other.length > 1) return [{ say: `这次对话里没有从日历拿掉过“${other}”，日历没有动。` }];
    const all = named.length ? named : done;
    const deeds = all.filter(({ did }) => did.reply_id === all[0]?.did.reply_id);
    const [first] = deeds;
    if (!first) return [{ say: HAS_NONE }];
    const written = deeds.filter(({ did }) => !did.removed.length);
    if (written.length) {
      const there = offers.filter(({ id }) => written.some((one) => one.id === id));
      return there.length
        ? [{ say: '这些在日历里。不要了就说“好的”：' }, ...there.map(toRemove)]
        : [{ say: HAS_NONE }];
    }
    const left = standing.flatMap(entriesIn).map(nameOf);
    // "不是6号，是7号"
    const times = timesIn(message).filter(({ index }) => !NOT_THEN.test(message.slice(0, index)));
    const when = whichIn(message, times).filter(saysWhen);
    const isThen = (one: Entry) => when.length > 0 && isAt(when)(one);
    const isOther = when.length > 0 && ONLY_THEN.test(message);
    const isKnown = (one: Slots) =>
      deeds.some(({ did }) => did.added.length > 0 || did.removed.some(isAt([one])));
    const parts = deeds.flatMap((undone): Part[] => {
      const { added, removed } = undone.did;
      // What was changed by hand since stays so.
      const byHand = added.filter((one) => !left.includes(nameOf(one))).map(({ title }) => title);
      const isChanged = ({ title }: Entry) => {
        const at = byHand.indexOf(title);
        return at >= 0 && byHand.splice(at, 1).length > 0;
      };
      // "7号的留着" brings back one of several days, and "我只是说7号" all others.
      const isMeant = (one: Entry) => (isOther ? !isThen(one) : isNamed(one) || isThen(one));
      const some = added.length ? [] : removed.filter(isMeant);
      const entries = some.length ? some : removed.filter((one) => !isChanged(one));
      if (!entries.length) return [{ say: '这之后你在日历里自己改过它，就照你改的留着。' }];
      return [{ undone, entries }, { say: `${inWords(entries)}日历里已经恢复了。` }];
    });
    return when.every(isKnown) ? parts : [...parts, { say: SAY_AGAIN }];
  },
};
