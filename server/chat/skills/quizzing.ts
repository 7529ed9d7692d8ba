import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { answerInWords } from '@/lib/practice/questions';
import type { QuestionDraft } from '../../banks/records';
import { knownTo } from '../../generation/known';
import { Refusal } from '../../refusal';
import { isPaper, isSubject } from '../../study/subjects';
import { NUMBER, numberIn } from '../calendar/times';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Part, Skill, Turn } from '../turn';
import { wishOf } from '../wishes';
import { plugins } from './plugins';

const OF_QUESTIONS = /题|考考|测验/;
const COUNT = new RegExp(`${NUMBER} ?[道个]`);
const USUAL = 3;
const MOST = 10;

const told = ({ question, options = [] }: QuestionDraft, place: number) =>
  [
    `**${place + 1}.** ${stripHtmlForPreview(question)}`,
    ...(options ?? []).map(({ label, text }) => `- ${label}. ${stripHtmlForPreview(text)}`),
  ].join('\n');

/** "出3道防水的题": asks what the learner's own texts tell of that. Where they don't, it leads to where questions are made. */
export function quizzing(context: Services): Skill {
  const subjects = openSubjects(context);
  async function questionsOn({ user }: Turn, topic: string, count: number) {
    const titles = await subjects.textsOn(user, topic);
    const known = await knownTo(context, user, topic);
    const made: QuestionDraft[] = [];
    // What a paper says may be what is wrong.
    for (const { text } of known.filter((one) => titles.includes(one.title) && !isPaper(one))) {
      if (made.length >= count) break;
      // What belongs to 护理 hardly says so in each line.
      const wish = { count: count - made.length, topic, onlyOnTopic: !isSubject(topic) };
      const more = await context.helpers.ask(user.id, 'makeQuestions', text, wish).catch((error) => {
        if (error instanceof Refusal) return [];
        throw error;
      });
      made.push(...more);
    }
    return made;
  }
  return {
    tool: 'search_material',
    fits: (turn) => wishOf(turn) === 'create' && OF_QUESTIONS.test(turn.message),
    async reply(turn): Promise<Part[]> {
      const topic = subjects.of(turn)?.name;
      const count = Math.min(MOST, numberIn(COUNT.exec(turn.message)?.[1] ?? '零') || USUAL);
      const made = topic ? await questionsOn(turn, topic, count) : [];
      if (!made.length) return plugins.reply(turn);
      const answers = made.map((one, place) => `${place + 1}. ${answerInWords(one)}`).join('；');
      const more = '想要成套的，用「AI 创作」从资料生成，做完会记下错题。';
      return [{ say: [...made.map(told), `答案：${answers}`, more].join('\n\n') }];
    },
  };
}
