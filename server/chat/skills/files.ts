import type { ChatAttachment } from '@/lib/api/agents';
import { clip } from '@/lib/text';
import { knownTo, linesOn } from '../../generation/known';
import { untold } from '../../making/answers/known';
import { topicIn } from '../../making/answers/topic';
import { DRAWABLE } from '../../reading/picture';
import { Refusal } from '../../refusal';
import { sentFiles } from '../sent-files';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';

const WANTS_FILE =
  /^(?!.*(怎么|如何|为什么|哪|打开|找|上次|之前)).*(生成|导出|做|写|整理)(.{0,16}(文件|文档|讲义|提纲)|.{0,3}[份篇].{0,16}笔记)/s;
/** "这道题选什么", "答案是多少", "怎么做" */
const OF_QUESTION = /题|选|答案|怎么[做解算]/;
const MOST_QUOTED = 400;
/** So many messages may be meant by “上面的”. */
const MOST_BEFORE = 4;

const sizeText = (size = 0) =>
  size < 1024 ** 2 ? `${Math.ceil(size / 1024)} KB` : `${(size / 1024 ** 2).toFixed(1)} MB`;

/** What no device takes in the name of a file is left out. */
export const fileNamed = (title: string) => `${title.replace(/[\\/:*?"<>|\s]+/g, ' ').trim()}.md`;

/** Reads what learners send along, and writes files for them. */
export function files(context: Services): [reading: Skill, writing: Skill] {
  const { helpers } = context;
  const sent = sentFiles(context);

  /** Explains what was photographed, as far as the learner's own texts tell. */
  async function explained({ user, message }: Turn, context_text: string) {
    if (!OF_QUESTION.test(message)) return;
    const known = await knownTo(context, user, context_text);
    const question = { source: 'ai_tab', context_text } as const;
    return helpers.ask(user.id, 'makeExplanation', question, known).catch((error) => {
      if (error instanceof Refusal) return `${error.message}。`;
      throw error;
    });
  }
  async function toldOf(turn: Turn, file: ChatAttachment) {
    const { text, unreadable } = await sent.read(turn.user, file);
    const [first] = text.split('\n');
    if (!first) return `${unreadable ?? '这里面没有我能读出的文字，把要问的直接发给我，我就能回答'}。`;
    const isPicture = DRAWABLE.test(file.filename.toLowerCase());
    const beginning = isPicture
      ? `图片里写的是：\n\n${clip(text, MOST_QUOTED, '…')}`
      : `开头写的是：“${clip(first, 80, '…')}”`;
    const solved = await explained(turn, text);
    if (solved) return solved.startsWith('## 原题') ? solved : `${beginning}\n\n${solved}`;
    const known = [{ title: file.filename, text }];
    const { found } = await helpers.ask(turn.user.id, 'answersTo', turn.message, known);
    const answers = found.slice(0, 3).map(({ sentence }) => `- ${sentence}`);
    return [beginning, ...(answers.length ? [answers.join('\n')] : [])].join('\n\n');
  }
  async function read(turn: Turn) {
    const told = await Promise.all(
      turn.files.map(
        async (file) => `**${file.filename}**（${sizeText(file.size)}）\n\n${await toldOf(turn, file)}`,
      ),
    );
    return [{ say: ['收到。', ...told].join('\n\n') }];
  }

  async function write(turn: Turn) {
    const named = topicIn(turn.message);
    // "把上面的整理成文件" only points at what was said before.
    const before = turn.before.filter((said) => !WANTS_FILE.test(said)).slice(-MOST_BEFORE);
    const topics = (named ? [named] : before.toReversed().map((said) => topicIn(said))).filter(Boolean);
    for (const topic of topics) {
      const lines = await linesOn(context, turn.user, topic);
      if (lines.length) return fileOn(topic, lines, turn.mode === 'slides');
    }
    const [topic] = topics;
    const say = topic
      ? `${untold(topic)}，我就能照着它整理成文件。`
      : '想把什么整理成文件？告诉我主题，比如“生成一份关于诉讼时效的文件”。';
    return [{ say }];
  }
  function fileOn(topic: string, lines: string[], isDeck: boolean) {
    const content = isDeck
      ? [`# ${topic}`, ...lines.map((line, place) => `## 第 ${place + 1} 页\n\n${line}`)].join('\n\n')
      : [`# ${topic}`, ...lines.map((line) => `- ${line}`)].join('\n\n');
    const name = fileNamed(`${topic}${isDeck ? '（演示大纲）' : ''}`);
    return [
      { file: { name, content } },
      { say: `「${topic}」已经整理成文件，共 ${lines.length} 条，在上方「本次生成文件」里打开。` },
    ];
  }

  return [
    { tool: 'read_files', isTalk: true, fits: ({ files }) => files.length > 0, reply: read },
    {
      tool: 'process_file',
      fits: ({ message, mode }) => WANTS_FILE.test(message) || mode === 'slides',
      reply: write,
    },
  ];
}
