import { clip } from '@/lib/text';
import { linesOn } from '../../generation/known';
import { untold } from '../../making/known';
import { topicIn } from '../../making/topic';
import { sentFiles } from '../sent-files';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';

const WANTS_FILE =
  /^(?!.*(怎么|如何|为什么)).*(生成|导出|做|写|整理)(.{0,16}(文件|文档|讲义|提纲)|.{0,3}[份篇].{0,16}笔记)/s;
/** So many messages may be meant by “上面的”. */
const MOST_BEFORE = 4;

const sizeText = (size = 0) =>
  size < 1024 ** 2 ? `${Math.ceil(size / 1024)} KB` : `${(size / 1024 ** 2).toFixed(1)} MB`;

/** Reads what learners send along, and writes files for them. */
export function files(context: Services): [reading: Skill, writing: Skill] {
  const { helpers } = context;
  const readSent = sentFiles(context);

  async function read(turn: Turn) {
    const told = await Promise.all(
      turn.files.map(async (file) => {
        const { pages = [], unreadable } = (await readSent(turn.user, file)) ?? {};
        const text = pages.join('\n').trim();
        const known = [{ title: file.filename, text }];
        const { found } = await helpers.ask(turn.user.id, 'answersTo', turn.message, known);
        const first = text.split('\n').find((line) => line.trim());
        return [
          `**${file.filename}**（${sizeText(file.size)}）`,
          first
            ? `开头写的是：“${clip(first.trim(), 80, '…')}”`
            : `${unreadable ?? '这里面没有我能读出的文字'}。把里面的文字直接发给我，我就能回答。`,
          found
            .slice(0, 3)
            .map(({ sentence }) => `- ${sentence}`)
            .join('\n'),
        ]
          .filter(Boolean)
          .join('\n\n');
      }),
    );
    return [{ say: ['收到。', ...told].join('\n\n') }];
  }

  async function write(turn: Turn) {
    const named = topicIn(turn.message);
    // "把上面的整理成文件" only points at what was said before.
    const before = turn.before.filter((said) => !WANTS_FILE.test(said)).slice(-MOST_BEFORE);
    const topics = (named ? [named] : before.toReversed().map(topicIn)).filter(Boolean);
    for (const topic of topics) {
      const lines = await linesOn(context, turn.user, topic);
      if (lines.length) return fileOn(topic, lines, turn.mode === 'slides');
    }
    const [topic] = topics;
    return [
      {
        say: topic
          ? `${untold(topic)}，我就能照着它整理成文件。`
          : '想把什么整理成文件？告诉我主题，比如“生成一份关于诉讼时效的文件”。',
      },
    ];
  }
  function fileOn(topic: string, lines: string[], isDeck: boolean) {
    const content = isDeck
      ? [`# ${topic}`, ...lines.map((line, place) => `## 第 ${place + 1} 页\n\n${line}`)].join('\n\n')
      : [`# ${topic}`, ...lines.map((line) => `- ${line}`)].join('\n\n');
    const name = `${topic.replace(/[\\/:*?"<>|\s]+/g, ' ').trim()}${isDeck ? '（演示大纲）' : ''}.md`;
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
