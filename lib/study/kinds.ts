/*
 * Gives the three kinds of study their titles, subtitles, colours and icons. `satisfies` checks
 * each entry against `StudyKind` yet keeps the three keys literal, so a misspelt kind fails to
 * compile.
 */
import type { IconName } from '@/lib/theme/icon-name';

type StudyKind = { title: string; subtitle: string; color: string; icon: IconName };

/** What can be studied, and how its screens present themselves. */
export const STUDY_META = {
  flashcard: {
    title: '闪卡学习',
    subtitle: '翻卡记忆，快速巩固重点',
    color: '#7c3aed',
    icon: 'albums-outline',
  },
  practice: {
    title: '题目练习',
    subtitle: '逐题作答，检验掌握程度',
    color: '#d97706',
    icon: 'help-circle-outline',
  },
  cloze: {
    title: '挖空练习',
    subtitle: '补全关键知识点，强化记忆',
    color: '#16a34a',
    icon: 'create-outline',
  },
} satisfies Record<string, StudyKind>;
