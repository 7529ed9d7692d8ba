import { clip } from '@/lib/text';
import { knownTo, taughtTo } from '../../generation/known';
import type { Answer } from '../../making/answers';
import { answering as answeredBy, findAnswer } from '../../support/search';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Skill, Turn } from '../turn';

/** How each provider puts what was found. */
const MANNERS: Record<string, (found: Answer[]) => string> = {
  brief: ([best]) => `${best?.sentence}（《${best?.title}》）`,
  tutor: (found) =>
    [
      '一步一步来：',
      found
        .slice(0, 3)
        .map(({ sentence }, place) => `- **第 ${place + 1} 步**：${sentence}`)
        .join('\n'),
      '最后合上资料，用自己的话讲一遍，讲不出来的那一步就是要补的。',
    ].join('\n\n'),
};
const thorough = (found: Answer[]) =>
  ['你的资料里这样说：', found.map(({ sentence, title }) => `- ${sentence}（《${title}》）`).join('\n')].join(
    '\n\n',
  );

/** Asks how something is done in the app, and not what it is. */
const ABOUT_THE_APP =
  /^(?!.*(?:什么是|是什么|为什么|是谁|多少)).*(?:怎么|如何|哪(?!些)|能|可以|[会要有还了].*吗|太|想|帮|要|了$|不.$)/s;

const MOST_CLOSE = 3;

/** Answers from the learner's own material and courses, else from the help centre, and says so where there is neither. */
export function answering(context: Services): Skill {
  const subjects = openSubjects(context);
  async function answer({ message, before, user, model }: Turn) {
    const { article } = answeredBy(context.store.helpArticles.where({}), message);
    const help =
      article &&
      ABOUT_THE_APP.test(message) &&
      `${findAnswer(article, message)}\n\n更多内容见帮助文章《${article.title}》。`;
    if (help) return help;
    const known = [
      ...(await knownTo(context, user, [message, ...before.toReversed()].join('\n'))),
      ...(await taughtTo(context, user)),
    ];
    const { found, close, isEmpty } = await context.helpers.ask(user.id, 'answersTo', message, known, before);
    if (found.length) return (MANNERS[model.provider] ?? thorough)(found);
    if (isEmpty) return '想问哪个知识点？说出它的名字，或者把题目原文发给我。';
    const asked = clip(message, 40, '…');
    const subject = subjects.of({ user, message, before: [] });
    const titles = close.length
      ? close
      : subject
        ? subjects.ownOn(user, subject).map(({ title }) => title)
        : [];
    if (titles.length)
      return [
        `没有找到一句话就能回答“${asked}”的内容。有关的有：`,
        titles
          .slice(0, MOST_CLOSE)
          .map((title) => `- 《${title}》`)
          .join('\n'),
        '可以打开看看，或者换个说法再问。',
      ].join('\n\n');
    return [
      `你的资料里没有找到能回答“${asked}”的内容。`,
      '- 把讲义或笔记放进资料库，我就能照着它回答\n- 也可以把题目原文或一段文字直接发给我',
    ].join('\n\n');
  }
  return { tool: 'search_material', fits: () => true, reply: async (turn) => [{ say: await answer(turn) }] };
}
