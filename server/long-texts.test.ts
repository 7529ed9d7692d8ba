import { expect, test } from 'vitest';
import { resolveMiniProgramRoute } from '@/lib/launchers/mini-apps';
import { normalizeTextContent } from '@/lib/library/content-text';
import { markdownText } from '@/lib/library/markdown-text';
import { unwrapped } from '@/lib/library/unwrapped';
import { parseInline, parseMarkdown, withListedTables } from '@/lib/markdown';
import { parseMarkdownHeadingsToMindmapTree, saysMoreThanItsMap } from '@/lib/mindmap/tree';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { readQuestionHtml } from '@/lib/practice/question-html';
import { splitLabels } from '@/lib/practice/questions';
import { isRightAnswer } from '@/lib/study/answers';
import { typedHtml } from './banks/html';
import { wishOf } from './chat/wishes';
import { answersTo } from './making/answers/answers';
import { makeExplanation } from './making/answers/explanation';
import { makeSummary } from './making/study-texts';
import { withoutContents } from './reading/contents';
import { readCsv } from './reading/csv';
import { textOfHtml } from './reading/html';
import { textOfOpml } from './reading/opml';
import { textOfRtf } from './reading/rtf';
import { Refusal } from './refusal';
import { findArticles } from './support/search';

/** What patterns search in vain: beginnings without an end, and runs of what may stand anywhere. */
const PIECES = [
  '<',
  '<p ',
  '<!--',
  '&',
  '*',
  '**a ',
  '`',
  '$',
  '[',
  '![',
  '](',
  '{{',
  '|',
  '/',
  '#',
  '-',
  ' ',
];
const TEXTS = [
  ...PIECES,
  '\t',
  '\n',
  ' \n',
  '1',
  '中',
  '中 ',
  '。',
  '★ ',
  '中：',
  '，中：',
  '问：',
  '——',
].map((piece) => `a${piece.repeat(200_000 / piece.length)}!`);
const article = { title: '怎么导入资料', summary: '', tags: [], words: [], content: '资料怎么导入' };

/** Some texts give nothing to make something from. */
function unlessRefused(make: () => unknown) {
  try {
    make();
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
}

const readers: [string, (text: string) => unknown][] = [
  ['a preview', stripHtmlForPreview],
  ['a question', readQuestionHtml],
  ['a picture’s size', (text) => readQuestionHtml(`<img src="https://a/b.png" width="1${text}">`)],
  ['Markdown', (text) => [parseMarkdown(text), parseInline(text)]],
  ['a text on one line', normalizeTextContent],
  ['a mind map', (text) => [parseMarkdownHeadingsToMindmapTree(text), saysMoreThanItsMap(text)]],
  ['an answer', splitLabels],
  ['a typed answer', (text) => isRightAnswer(text, [1, text])],
  ['a path', resolveMiniProgramRoute],
  ['an imported question', typedHtml],
  ['tables', withListedTables],
  ['a page', textOfHtml],
  ['a text in Markdown', markdownText],
  ['a sheet', readCsv],
  ['an RTF text', textOfRtf],
  ['a text in lines', (text) => withoutContents(unwrapped(text))],
  ['an outline', (text) => textOfOpml(`<opml><outline text="${text}"/></opml>`)],
  ['a document', (text) => unlessRefused(() => makeSummary('', [text], 1))],
  ['a question to the help', (text) => findArticles([article as never], text)],
  ['a wish', (text) => wishOf({ message: text, before: [text] })],
  [
    'a question to explain',
    (text) =>
      unlessRefused(() =>
        makeExplanation({ source: 'ai_tab', context_text: `${text}答案：${text}`, user_question: text }),
      ),
  ],
  [
    'a question without its answer',
    (text) => unlessRefused(() => makeExplanation({ source: 'ai_tab', context_text: text })),
  ],
  ['a text that may answer', (text) => answersTo('什么是中', [{ title: text, text }])],
  [
    'a pasted answer',
    (text) =>
      unlessRefused(() =>
        makeExplanation({ source: 'ai_tab', context_text: `A${text}B${text}答案：A解析：${text}` }),
      ),
  ],
];

test.each(readers)('%s of 200 KB is read at once, whatever it holds', (_, read) => {
  // Whatever it needs is loaded by then.
  read('正常体温：36℃\n甲状腺激素是促进代谢的激素。');
  for (const text of TEXTS) {
    const begun = process.cpuUsage();
    read(text);
    // Time of its own, whatever else the machine is busy with; a search that is not linear takes ten times as much.
    const { user } = process.cpuUsage(begun);
    expect(user / 1e6, `seconds for ${text.slice(0, 9)}…`).toBeLessThan(2);
  }
});
