// @vitest-environment node
import { expect, test } from 'vitest';
import { Refusal } from '../refusal';
import { makeCards } from './cards';
import { drawKnowledgeImage } from './pictures/knowledge-image';
import { makeCloze } from './questions/gaps';
import { makeQuestionStudy } from './questions/question-study';
import { makeQuestions } from './questions/questions';
import { makeSlides } from './slides';
import { makeMindmap, makeOutline, makeSummary } from './study-texts';

const PARTS = ['细胞膜', '线粒体', '叶绿体', '核糖体', '溶酶体'];
const many = (count: number) => Array.from({ length: count }, (_, place) => `${PARTS[place % 5]}${place}`);
const LISTS = [
  `${[...'氢氦锂铍硼碳氮氧氟氖钠镁铝硅磷硫氯氩钾钙钪钛钒铬锰铁钴镍铜锌镓锗砷硒溴氪'].join('、')}都属于化学元素。`,
  `细胞中有${many(5000).join('、')}等结构。`,
  `细胞中有下列结构：\n${many(5000).join('\n- ')}`,
  many(2000)
    .map((name) => `## ${name}\n${name}是合成蛋白质的场所，和${PARTS.join('、')}都属于细胞器。`)
    .join('\n'),
  many(5000).join('\nA. '),
  '甲\n'.repeat(60_000),
];

const makers: Record<string, (text: string) => unknown> = {
  quiz: (text) => makeQuestions(text, { count: 20 }),
  cards: (text) => makeCards([text], { count: 50, card_type: 'qa' }),
  cloze: (text) => makeCloze([text], 50),
  'question study': (text) => makeQuestionStudy([text], 20),
  'mind map': (text) => makeMindmap('', [text], 1, 3),
  outline: (text) => makeOutline('', [text], 1),
  summary: (text) => makeSummary('', [text], 1),
  slides: (text) => makeSlides('', [text], 1, { slide_count: 20, theme: '', freestyle: false }),
  picture: (text) =>
    drawKnowledgeImage({ prompt: '细胞', ratio: '1:1', look: 'bright', known: [{ title: '细胞', text }] }),
};

test.each(Object.entries(makers))('a %s of a long list is made, or refused, at once', (_, make) => {
  for (const text of LISTS) {
    const begun = process.cpuUsage();
    try {
      make(text);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
    // Time of its own, whatever else the machine is busy with.
    expect(process.cpuUsage(begun).user / 1e6, `seconds for ${text.slice(0, 9)}…`).toBeLessThan(10);
  }
});
