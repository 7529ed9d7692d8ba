/**
 * Chooses label, colours and emoji for a course's category, and label and colours for its
 * difficulty. A category is trimmed, then tried against the subjects in order, and falls back to a
 * look picked by a hash of its text. A difficulty has no such fallback and may yield nothing.
 */
type Colors = { color: string; fill: string };
/** What a pill shows. */
export type Badge = Colors & { label: string };
export type CategoryBadge = Badge & { emoji: string };

/**
 * These pairs are shared between the tables below, so a changed shade shows in several badges at
 * once.
 */
const BLUE = { color: '#1d4ed8', fill: '#dbeafe' };
const BROWN = { color: '#9a3412', fill: '#ffedd5' };
const GREEN = { color: '#15803d', fill: '#dcfce7' };
const TEAL = { color: '#0f766e', fill: '#ccfbf1' };
const INDIGO = { color: '#4338ca', fill: '#e0e7ff' };
const AMBER = { color: '#b45309', fill: '#fef3c7' };
const ROSE = { color: '#be123c', fill: '#ffe4e6' };
const PINK = { color: '#a21caf', fill: '#fae8ff' };

/** The first whose words stand in a category names its subject: 考研数学 is mathematics. */
const SUBJECTS: (CategoryBadge & { words: RegExp })[] = [
  { label: '数学', emoji: '📐', ...BLUE, words: /数学|代数|几何|高数|微积分|线代|概率/ },
  {
    label: '英语',
    emoji: '🔤',
    color: '#a16207',
    fill: '#fef9c3',
    words: /英语|雅思|托福|gre|六级|四级|词汇/i,
  },
  { label: '语文', emoji: '📜', ...BROWN, words: /语文|文学|古文|诗词/ },
  {
    label: '物理',
    emoji: '⚛️',
    color: '#6d28d9',
    fill: '#ede9fe',
    words: /物理|力学|电磁|光学|热学/,
  },
  { label: '化学', emoji: '🧪', color: '#047857', fill: '#d1fae5', words: /化学|有机|无机/ },
  { label: '生物', emoji: '🧬', ...GREEN, words: /生物|遗传|细胞/ },
  { label: '历史', emoji: '📜', ...BROWN, words: /历史|近代史|古代史|世界史/ },
  { label: '地理', emoji: '🌍', ...TEAL, words: /地理|气候|地图/ },
  {
    label: '政治',
    emoji: '📣',
    color: '#b91c1c',
    fill: '#fee2e2',
    words: /政治|马原|毛概|思修|道德|形势/,
  },
  { label: '法律', emoji: '⚖️', ...INDIGO, words: /法律|法学|刑法|民法|司考|法考|法硕/ },
  {
    label: '编程',
    emoji: '💻',
    ...BLUE,
    words: /计算机|编程|算法|前端|后端|python|java|js|c\+\+|数据/i,
  },
  { label: '经济', emoji: '📈', ...AMBER, words: /经济|金融|会计|证券|财务/ },
  { label: '医学', emoji: '⚕️', ...ROSE, words: /医学|临床|护理|药理|解剖/ },
  { label: '考研', emoji: '🎓', color: '#7c3aed', fill: '#ede9fe', words: /考研/ },
  { label: '公考', emoji: '📋', color: '#0369a1', fill: '#e0f2fe', words: /公考|行测|公务员|申论/ },
  { label: '艺术', emoji: '🎨', ...PINK, words: /艺术|音乐|美术|设计/ },
];

/** Any other category keeps one of these looks wherever it shows. */
const OTHERS = [
  { emoji: '📚', ...BLUE },
  { emoji: '📘', ...PINK },
  { emoji: '📗', ...GREEN },
  { emoji: '📙', ...AMBER },
  { emoji: '📕', ...ROSE },
  { emoji: '📓', ...INDIGO },
  { emoji: '🗂️', ...TEAL },
  { emoji: '🏷️', color: '#64748b', fill: '#e2e8f0' },
] as const;

/**
 * Only a blank category gets this label with the pin. A category that literally reads so is hashed
 * like any other unknown text.
 */
export const NO_CATEGORY = '未分类';

/** The same number for the same text, on every phone. */
export function hash32(text: string) {
  // Multiplying by 31 in 32 bits and shifting by zero keeps the number a whole one from 0 to 2^32
  // - 1, so a remainder of it is never negative. "ab" gives 97 * 31 + 98 = 3105.
  let hash = 0;
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) >>> 0;
  return hash;
}

export function getCategoryBadge(category?: string | null): CategoryBadge {
  const label = category?.trim() ?? '';
  if (!label) return { label: NO_CATEGORY, emoji: '📌', color: '#64748b', fill: '#f1f5f9' };
  // Earlier subjects win, so the order of the table matters. The entry itself is returned, with
  // the subject's label in place of the category's: 高数 shows as 数学. As callers share that object,
  // they must not change it.
  const subject = SUBJECTS.find(({ words }) => words.test(label));
  if (subject) return subject;
  // The remainder always falls within the list, so this first look only satisfies the type
  // checker. "ab" lands on 3105 % 8 = 1, the blue book. Adding or moving entries in the list gives
  // existing categories other looks.
  const [first] = OTHERS;
  return { label, ...(OTHERS[hash32(label) % OTHERS.length] ?? first) };
}

/**
 * English words must be the whole trimmed text, in any case, while Chinese ones may stand anywhere
 * in it: "Beginner" matches, "beginner level" doesn't.
 */
const DIFFICULTIES: (Badge & { words: RegExp })[] = [
  { label: '入门', ...GREEN, words: /^beginner$|入门/i },
  { label: '进阶', ...AMBER, words: /^intermediate$|进阶/i },
  { label: '高级', ...ROSE, words: /^advanced$|高级|高阶/i },
];

/** None for a difficulty of another kind. */
export const getDifficultyBadge = (difficulty?: string | null): Badge | undefined =>
  DIFFICULTIES.find(({ words }) => words.test(difficulty?.trim() ?? ''));
