import { EXAM_NAMES } from '@/lib/discover/exam-names';

type Subject = { key: string; label: string; words: RegExp };
type Category = Subject & { children?: Subject[] };

/** What public things are sorted by. Their titles and categories say where they belong, also in more than one place. */
export const CATEGORIES: Category[] = [
  {
    key: 'law',
    label: '法律',
    words: /法考|法律|法硕|刑法|民法|合同/,
    children: [
      { key: 'law.civil', label: '民法', words: /民法|合同/ },
      { key: 'law.criminal', label: '刑法', words: /刑法/ },
    ],
  },
  { key: 'politics', label: '政治', words: /政治|马原|毛概|思修|史纲/ },
  {
    key: 'languages',
    label: '外语',
    words: /英语|四级|六级|雅思|托福|单词|日语/,
    children: [{ key: 'languages.cet', label: '四六级', words: /四级|六级/ }],
  },
  {
    key: 'science',
    label: '数理',
    words: /数学|物理|化学|生物|力学|电路/,
    children: [
      { key: 'science.physics', label: '物理', words: /物理|力学|电路/ },
      { key: 'science.maths', label: '数学', words: /数学/ },
    ],
  },
  { key: 'computing', label: '计算机', words: /计算机|编程|软件|软考|算法|网络/ },
  { key: 'civil-service', label: '公考', words: /公考|公务员|行测|申论|常识/ },
  { key: 'teaching', label: '教资', words: /教资|教师/ },
  { key: 'school', label: '中高考', words: /中考|高考|初中|高中/ },
  { key: 'reading', label: '读书', words: /读书/ },
  { key: 'medicine', label: '医学', words: /医学|护理|药/ },
];

export const wordsOf = (key: string) =>
  CATEGORIES.flatMap((category) => [category, ...(category.children ?? [])]).find((one) => one.key === key)
    ?.words;

/** What subjects and exams are called, the longest names first. */
export const SUBJECTS = [
  ...EXAM_NAMES.flat(),
  ...CATEGORIES.flatMap(({ words, children = [] }) =>
    [words, ...children.map((child) => child.words)].flatMap(({ source }) => source.split('|')),
  ),
].sort((one, other) => other.length - one.length);
