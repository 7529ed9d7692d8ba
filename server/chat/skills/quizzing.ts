import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { answerInWords, questionTypeLabel } from '@/lib/practice/questions';
import { linkTo } from '@/lib/screens';
import type { QuestionDraft } from '../../banks/records';
import { knownTo } from '../../generation/known';
import { Refusal } from '../../refusal';
import { isAbout, isPaper, isSubject } from '../../study/subjects';
import { NUMBER, numberIn } from '../calendar/times';
import { read } from '../learnt/read';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Part, Skill, Turn } from '../turn';
import { wishOf } from '../wishes';
import { fileNamed } from './files';
import { plugins } from './plugins';

const OF_QUESTIONS = /题|考考|测验|(?:考|测|抽查|提问)我/;
const COUNT = new RegExp(`${NUMBER} ?[道个]`);
const USUAL = 3;
/** How the file with the answers is called. */
export const ANSWERS = '答案';
const MOST = 10;

/** What learners call each type: "选择题" has one right answer, unless they say more. */
const TYPES: Record<string, RegExp> = {
  multiple_choice: /多项?选|不定项/,
  single_choice: /单项?选|选择题/,
  true_false: /判断题/,
  fill_blank: /填空/,
  open_ended: /[简问]答|论述题/,
};
const typeIn = (message: string) => Object.keys(TYPES).find((type) => TYPES[type]?.test(message));

const told = ({ question, options = [] }: QuestionDraft, place: number) =>
  [
    `**${place + 1}.** ${stripHtmlForPreview(question)}`,
    ...(options ?? []).map(({ label, text }) => `- ${label}. ${stripHtmlForPreview(text)}`),
  ].join('\n');

/** The answers with what the texts say of them. */
const answersOf = (made: QuestionDraft[]) =>
  made
    .map((one, place) =>
      [`**${place + 1}.** ${answerInWords(one)}`, stripHtmlForPreview(one.explanation ?? '')].join('\n\n'),
    )
    .join('\n\n');
/** The questions that were asked, or the answers to them, by their numbers: the first line of each, and what follows. */
export const numberedIn = (text: string) =>
  new Map(
    text.split(/\n\n(?=\*\*\d+\.\*\* )/).flatMap((one) => {
      const [, number, first = '', rest = ''] = /^\*\*(\d+)\.\*\* (.*)\s*([\s\S]*)$/.exec(one) ?? [];
      return number ? [[Number(number), { first, rest }] as const] : [];
    }),
  );

/** "化学题", "循环的知识点" */
const OF_THEIRS = /(?<=..)的?(?:(?:练习|[考习小]?)题目?|知识点)$/;

/** "出3道防水的题": asks what the learner's own texts tell of that. Where they don't, it leads to where questions are made. */
export function quizzing(context: Services): Skill {
  const subjects = openSubjects(context);
  /** "生物单选题，关于细胞器" is about the second. */
  function topicOf(turn: Turn) {
    const things = read(turn.message).parts.filter(({ is }) => is === 'thing');
    const closer = things.length > 1 ? things.find(({ text }) => !isSubject(text)) : undefined;
    return (closer?.text ?? subjects.of(turn)?.name)?.replace(OF_THEIRS, '');
  }
  /** The set of questions on that which they have already. */
  function setOn({ user }: Turn, topic: string): Part[] {
    const { banks, bankItems } = context.store;
    const bank = banks
      .where({ user_id: user.id }, { newest: true })
      .find(
        ({ id, title, category_name }) =>
          isAbout({ words: [topic] }, `${title} ${category_name}`) && bankItems.count({ bank_id: id }),
      );
    const app_path = bank && linkTo('/question-bank/[id]', { id: bank.id });
    return bank ? [{ card: 'question_card', data: { title: bank.title, app_path } }] : [];
  }
  async function questionsOn({ user }: Turn, topic: string, count: number, question_type?: string) {
    const titles = await subjects.textsOn(user, topic);
    const known = await knownTo(context, user, topic);
    const made: QuestionDraft[] = [];
    // What a paper says may be what is wrong.
    for (const { title, text } of known.filter((one) => titles.includes(one.title) && !isPaper(one))) {
      if (made.length >= count) break;
      const ask = (onlyOnTopic: boolean): Promise<QuestionDraft[]> =>
        context.helpers
          .ask(user.id, 'makeQuestions', text, {
            count: count - made.length,
            question_type,
            topic,
            onlyOnTopic,
          })
          .catch((error) => {
            if (error instanceof Refusal) return [];
            throw error;
          });
      const own = await ask(true);
      // What belongs to 护理 hardly says so in each line.
      const isWhole = isSubject(topic) || title.includes(topic);
      const more = own.length || !isWhole ? own : await ask(false);
      made.push(...more);
    }
    return made;
  }
  return {
    tool: 'search_material',
    fits: (turn) => wishOf(turn) === 'create' && OF_QUESTIONS.test(turn.message),
    async reply(turn): Promise<Part[]> {
      const topic = topicOf(turn);
      if (!topic) return plugins.reply(turn);
      const count = Math.min(MOST, numberIn(COUNT.exec(turn.message)?.[1] ?? '零') || USUAL);
      const type = typeIn(turn.message);
      const wanted = await questionsOn(turn, topic, count, type);
      const others = type && wanted.length < count ? await questionsOn(turn, topic, count) : [];
      const isNew = ({ answer }: QuestionDraft) => !wanted.some((one) => one.answer === answer);
      const made = [...wanted, ...(wanted.length ? others.filter(isNew) : others)].slice(0, count);
      const set = setOn(turn, topic);
      if (!made.length)
        return set.length ? [{ say: '成套的题你已经有了，点开就能做：' }, ...set] : plugins.reply(turn);
      const label = questionTypeLabel(type ?? '');
      const lacking = !wanted.length
        ? `关于「${topic}」，资料里出不了有把握的${label}，先换别的题型：`
        : type &&
          wanted.length < count &&
          `关于「${topic}」，资料里有把握的${label}只有 ${wanted.length} 道${made.length > wanted.length ? '，其余是别的题型' : ''}：`;
      const more = set.length
        ? '想做成套的，你已经有下面这个题库，做完会记下错题。'
        : '想要成套的，用「AI 创作」从资料生成，做完会记下错题。';
      const said = [lacking, ...made.map(told)].filter(Boolean);
      // Whoever sees the answers below the questions has nothing left to think about.
      if (!turn.may('process_file'))
        return [{ say: [...said, '答案和依据：', answersOf(made), more].join('\n\n') }, ...set];
      return [
        { file: { name: fileNamed(`${topic} ${ANSWERS}`), content: answersOf(made) } },
        {
          say: [...said, `做完把答案告诉我，比如“1B 2错”。答案也在上方「本次生成文件」里。${more}`].join(
            '\n\n',
          ),
        },
        ...set,
      ];
    },
  };
}
