import { clip } from '@/lib/text';
import { knownTo } from '../../generation/known';
import { untold } from '../../making/known';
import { sentFiles } from '../sent-files';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';

const WANTS_FILE = /^(?!.*(怎么|如何|为什么)).*(生成|导出|做|写|整理).{0,16}(文件|文档|讲义|提纲)/s;
/** How a file's topic is named; the first that fits. */
const TOPICS = [
  /[「《“](.+?)[」》”]/,
  /关于(.+?)的/,
  /把(.+?)(?:生成|导出|做成|写成|整理)/,
  /(?:文件|文档)(?:[\s，,：:]|内容是|主题是)+(.+?)[。！!]?$/,
  /(?:生成|导出|做|写|整理)(?:一?[个份])?(.+?)的?(?:文件|文档|讲义|提纲)/,
];
const MOST_LINES = 12;
/** These only point at what was said before. */
const POINTS_BACK = /^([个份成]|上面|以上|前面|刚才|[这那它])/;
const topicIn = (message: string) =>
  TOPICS.flatMap((way) => way.exec(message)?.[1]?.trim() || []).find((topic) => !POINTS_BACK.test(topic));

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
            : `${unreadable ?? '这里面没有我能读出的文字'}。`,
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
    const before = turn.before.findLast((said) => !WANTS_FILE.test(said));
    const topic = topicIn(turn.message) ?? clip(before ?? '', 20, '');
    if (!topic) return [{ say: '想把什么整理成文件？告诉我主题，比如“生成一份关于诉讼时效的文件”。' }];
    const found = (
      await helpers.ask(turn.user.id, 'sentencesOn', topic, await knownTo(context, turn.user, topic))
    ).slice(0, MOST_LINES);
    if (!found.length) return [{ say: `${untold(topic)}，我就能照着它整理成文件。` }];
    const lines = found.map(({ sentence, title }) => `${sentence}（《${title}》）`);
    const isDeck = turn.mode === 'slides';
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
