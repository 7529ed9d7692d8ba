import { shuffled } from '@/lib/shuffled';
import type { Fact } from './study/fact';
import { isNumber, numbersLike } from './study/numbers';
import type { Study } from './study/study';

/** True of any topic; the terms to ask for stand in brackets. */
const TIPS = `
应先弄清[基本概念]，再练习[典型例题]。
隔天[回顾]，比一次看完更容易形成[长期记忆]。
把要点[讲给别人听]，可以发现自己的[知识漏洞]。
整理错题时，要写明[错误原因]，而不只是抄写[正确答案]。
画一张[思维导图]，可以看清各个要点之间的[联系]。
做完练习以后，先独立[检查步骤]，再核对[参考解析]。
遇到新题型，先读清[已知条件]，再选择[解题方法]。
考试前一周，应以[错题和笔记]为主，少做[偏题怪题]。
每次专心学习[25分钟]后休息[5分钟]，注意力更容易保持。
预习时标出[疑问]，上课时带着[问题]听讲。
`
  .trim()
  .split('\n');
const bracketed = (line: string) => [...line.matchAll(/\[(.+?)\]/g)].map(([, term = '']) => term);
const TERMS = TIPS.flatMap(bracketed).filter((term) => !isNumber(term));

/** What there is to know where no text tells of a topic: how to learn it. */
export function learningTips(topic: string): Study {
  const section = { title: `学习${topic}`, level: 1, page: 1, text: '' };
  const facts = TIPS.map((tip): Fact => {
    const text = `学习「${topic}」时，${tip.replace(/[[\]]/g, '')}`;
    const terms = bracketed(tip).map((term) => ({
      text: term,
      at: text.lastIndexOf(term),
      tag: 'n',
      weight: 20,
    }));
    return { text, section, standsAlone: true, nouns: [], terms, rows: [], joints: new Set() };
  });
  return {
    sections: [section],
    sentences: facts,
    facts,
    rivalsOf({ text }, term, most) {
      const others = isNumber(term.text) ? numbersLike(term.text) : shuffled(TERMS);
      return others.filter((other) => !text.includes(other)).slice(0, most);
    },
  };
}
