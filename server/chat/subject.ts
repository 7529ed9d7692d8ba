import { namesOf } from '@/lib/discover/exam-names';
import { SUBJECTS } from '../discover/categories';
import { leadsOn, namedIn } from '../making/answers/question';
import type { User } from '../store';
import type { Services } from './services';
import { ownWords, type Turn } from './turn';
import { wishOf } from './wishes';

/** What a learner calls it, and the words of which each has to stand in whatever is about it. */
export type Subject = { name: string; words: string[] };

/** What assistants are asked for, whatever it is about. */
const WISHES =
  /请问|类似|过[一两几]?遍|方面|错题|考前|有?关于?|帮忙?|再|找|请|给我|给出|建议|方案|草案|制[定订]|安排|排[课进到成]|排一?[排下]|计划|规划|日程|日历|写入|确认|改[成到为]?|换[成到个]?|再来|网?课程?|学习|学会(?!计)|学完|复习|备[考战]|准备|考试|通过|掌握|搞定|拿下|冲刺|目标|推荐|公开|资[料源]|题库|题目|真题|闪卡|卡片|记忆卡|脑图|思维导图|基础|入门|考点|练习|方法|内容|新手|怎[么样]|什么|几[月号天]|哪[里些个]?|为什么|有?啥|一?[下些点]儿?|[一几两]?[门份套个条张本][课题]?|[一几两][道组]|今[天晚]|明[天晚]|后天|下个?周|这周|本周|早[上晨]|上午|中午|下午|晚上?|周[一二三四五六日末]|一三五|二四六|隔天|星期.|工作日|从?现在|开始|每[天周日次晚]|有没有|还有|别的|更多|想要?|我们?|你们?|自己|时间|分钟|小时|[吗呢吧啊了的「」《》]/g;
const TIMES =
  /\d{4}-\d\d-\d\d|(?:[\d.]+|[零一二两三四五六七八九十半]+)\s*个?半?(?:年|月|周|天|日|号|点半?|小时|钟头|分钟|星期)[之以]?[内后前]?/g;
/** No name has these in it: "太紧", "不学". */
const NO_NAME = /[太不没得很难紧松累忙快慢少多只就都还也我你他这那能和或先]/;
const AROUND_NAMES = /^[要想会考过学找看把在从用背上]+|(?:[会统联]考|学?[考过完到吧])+$/g;
const LONGEST_NAME = 12;
const LONGEST = 300;
const MOST_TITLES = 200;
/** Shorter ones are soon said by the way. */
const SHORTEST_TITLE = 4;
/** To what was asked about before. */
const POINTS_BACK = /[这那]方面|[这那]个知识点|相关/;

/** Finds what a message is about among what the learner has and what is public. */
export function openSubjects({ store, catalogue }: Services) {
  function titlesOf({ id: user_id }: User) {
    const courses = store.courses.where({ user_id });
    const folders = store.folders.where({ user_id, deleted_at: null });
    const newest = { newest: true, limit: MOST_TITLES } as const;
    const contents = store.contents.where({ user_id, node_id: null, deleted_at: null }, newest);
    return [...courses, ...folders, ...contents].map(({ title }) => title);
  }
  /**
   * The latest message that names something tells, else what was said before stands: what the learner wanted first, and
   * then what they only asked of it.
   */
  function of({ user, message, before }: Pick<Turn, 'user' | 'message' | 'before'>): Subject | undefined {
    const titles = titlesOf(user);
    const about = catalogue.find('', '').map((thing) => thing.about);
    const names = [...titles, ...about, ...SUBJECTS].join('\n').toLowerCase().replace(WISHES, ' ');
    const isAsked = (message: string, place: number) =>
      wishOf({ message, before: before.slice(0, place) }) === 'question';
    const wanted = before.filter((said, place) => !isAsked(said, place)).reverse();
    const asked = before.filter((said, place) => isAsked(said, place) && !leadsOn(said)).reverse();
    for (const [place, said] of [message, ...wanted, ...asked].entries()) {
      const own = ownWords(said).slice(0, LONGEST);
      const [title] = titles
        .filter(({ length }) => length >= SHORTEST_TITLE)
        .filter((one) => own.includes(one))
        .sort((one, other) => other.length - one.length);
      const subject = title ? { name: title, words: [title.toLowerCase()] } : subjectIn(own, names, !place);
      if (subject) return subject;
    }
    // "有没有这方面的题"
    const meant = POINTS_BACK.test(message) ? asked[0] : undefined;
    const name = namedIn(meant ?? '');
    return name ? { name, words: [name] } : undefined;
  }
  /** The learner's own documents, decks and quizzes, in the order in which the library shows them. */
  function ownOn({ id: user_id }: User, subject: Subject) {
    const folders = new Map(store.folders.where({ user_id }).map(({ id, title }) => [id, title]));
    return store.contents
      .where({ user_id, node_id: null, deleted_at: null }, { newest: true })
      .filter(
        ({ title, folder_id, content_format }) =>
          content_format !== 'image' && isAbout(subject, `${title} ${folders.get(folder_id ?? 0) ?? ''}`),
      );
  }
  return { of, ownOn };
}

function subjectIn(said: string, names: string, isLatest: boolean): Subject | undefined {
  const own = said.toLowerCase();
  const parts = own
    .replace(TIMES, ' ')
    .replace(WISHES, ' ')
    .split(/[^\p{L}\p{N}]+/u)
    .map((part) => ({ part, words: wordsIn(part, names) }));
  for (const { part, words } of parts)
    if (words.some((word) => names.includes(word))) {
      const places = words.map((word) => part.indexOf(word));
      const end = Math.max(...words.map((word, place) => (places[place] ?? 0) + word.length));
      return { name: part.slice(Math.min(...places), end), words };
    }
  const called = parts
    .flatMap(({ words }) => words)
    .find((word) => isCalled(own, word) || (isLatest && own.trim() === word));
  return called ? { name: called, words: [called] } : undefined;
}

/** What may be a name in it: "考研英语" holds two that are known; what isn't known stays whole. */
function wordsIn(part: string, names: string): string[] {
  for (let length = Math.min(part.length, LONGEST_NAME); length > 1; length--)
    for (let at = 0; at + length <= part.length; at++) {
      const word = part.slice(at, at + length);
      if (names.includes(word))
        return [
          // What stands before a name belongs to the sentence, unless it is known as well: "有讲电路".
          ...wordsIn(part.slice(0, at), names).filter((one) => names.includes(one)),
          word,
          ...wordsIn(part.slice(at + length), names),
        ];
    }
  const rest = part.replace(AROUND_NAMES, '');
  return rest.length > 1 && rest.length <= LONGEST_NAME && !NO_NAME.test(rest) ? [rest] : [];
}

const BEFORE_NAMES = '(?:考|排(?:一?下)?|过|学习?|复习|备考|准备|通过|拿下|关于|找)';
const AFTER_NAMES = '(?:[会统联]考|的?(?:学习|复习)?计划|的?(?:规划|资料|题库)|的[课题]|课程|闪卡|考试)';
/** Whether a message clearly calls something by this name, of letters alone: "注会的计划", "备考注会". */
const isCalled = (said: string, name: string) =>
  new RegExp(`${BEFORE_NAMES}${name}|${name}${AFTER_NAMES}`).test(said);

/** Whether something is about a subject, by whatever name of the same exam. */
export function isAbout({ words }: Subject, about: string) {
  const told = about.toLowerCase();
  return words.every((word) => namesOf(word).some((name) => told.includes(name)));
}
