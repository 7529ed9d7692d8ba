import { knownTo, linesOn } from '../../generation/known';
import { untold } from '../../making/answers/known';
import { TELLING, termsIn } from '../../making/answers/question';
import { isAllOf, topicIn } from '../../making/answers/topic';
import { Refusal } from '../../refusal';
import type { User } from '../../store';
import { isSubject } from '../../study/subjects';
import { read as readMessage } from '../learnt/read';
import { POINTS_AT, sentFiles } from '../sent-files';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Skill, Turn } from '../turn';
import { TOLD_OF, wishOf } from '../wishes';

/** What fits on a screen has nothing in it that could be left out. */
const SHORT = 500;
/** "就考近代史了，哪些是必背的" */
const OF_EXAM = '考试 考 小测 测验 期末 期中 复习 背 必背 记 该 最 最该 就 看 来不及 马上 快'.split(' ');
const OF_DOCUMENT = /[份篇]|笔记|资料|讲义|文档/;
/** So few lines hardly sum anything up. */
const FEW = 3;

/** Sums up one of the learner's documents, or what they all say on a topic. */
export function summing(context: Services): Skill {
  const { helpers } = context;
  const sent = sentFiles(context);
  const subjects = openSubjects(context);
  /** "总结一下", after a file was sent. */
  async function ofSent(turn: Turn) {
    const file = (await sent.last(turn)).at(-1);
    return file?.text ? summaryOf(turn.user, file.title, file.text) : undefined;
  }
  /** None where there is too little to sum up. */
  async function summaryOf(user: User, title: string, text: string) {
    const work = text.length < SHORT ? 'makeOutline' : 'makeSummary';
    try {
      return [{ say: await helpers.ask(user.id, work, title, [text], 1) }];
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  }
  async function reply(turn: Turn) {
    const { user, message } = turn;
    const { parts } = readMessage(message);
    const things = parts.filter(({ is }) => is === 'thing');
    // "后天历史考试 重点有哪些" is about 历史.
    const times = parts.filter(({ is }) => is === 'then').map(({ text }) => text);
    const [, asked] = TOLD_OF.exec(message) ?? [];
    const topic =
      asked ||
      things.map(({ text }) => text).join(' ') ||
      topicIn(
        times.reduce((left, time) => left.replace(time, ' '), message),
        OF_EXAM,
      );
    const ofFile = !topic || POINTS_AT.test(message) ? await ofSent(turn) : undefined;
    if (ofFile) return ofFile;
    if (!topic) return [{ say: '想总结哪份资料或哪个知识点？告诉我它的名字。' }];
    const known = await knownTo(context, user, topic);
    const documents = known.filter(({ text, asked }) => text && !asked);
    // "大气那份笔记"
    const [own] = OF_DOCUMENT.test(message) || isSubject(topic) ? await subjects.textsOn(user, topic) : [];
    const named = documents.find(
      ({ title }) => message.includes(title) || title === own || isAllOf(topic, title),
    );
    const lines = named ? [] : await linesOn(context, user, topic);
    // "明天考教育学，帮我划下重点" names 《教育学第二章》 among other things.
    const names = termsIn(message).filter(({ weight }) => weight >= TELLING);
    const meant = documents.find(({ title }) => names.some(({ word }) => title.toLowerCase().includes(word)));
    const whole = named ?? (lines.length < FEW ? meant : undefined);
    const ofWhole = whole && (await summaryOf(user, whole.title, whole.text));
    if (ofWhole) return ofWhole;
    if (!lines.length) return [{ say: `${untold(topic)}，我就能照着它总结。` }];
    const list = lines.map((line) => `- ${line}`).join('\n');
    return [{ say: `关于「${topic}」，你的资料里有这些要点：\n\n${list}` }];
  }
  return {
    tool: 'search_material',
    isTalk: true,
    // "一句话说下它的背景" is answered.
    fits: (turn) => !turn.files.length && wishOf(turn) === 'sumUp' && !/[一两]句/.test(turn.message),
    reply,
  };
}
