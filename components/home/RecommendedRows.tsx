import type { HomeRecommendations } from '@/lib/api/home';
import { useVisible } from '@/lib/hidden-content';
import type { LearningFeedRow } from '@/lib/home/rows';
import { openPath } from '@/lib/navigation';
import { formatQuestionBankCardTaxonomy } from '@/lib/question-bank/categories';
import { LearningRow } from './LearningRow';

type Row = { kind: LearningFeedRow['kind']; id: number; title: string; meta: string; open?: () => void };

const rowsOf = ({ courses, question_banks, channels, material_folders }: HomeRecommendations): Row[] => [
  ...courses.map(({ id, title, node_count, learner_count }) => ({
    kind: 'study' as const,
    id,
    title,
    meta: `${node_count ?? 0} 小节 · ${learner_count ?? 0} 人学习`,
    open: () => openPath('/course/[id]', { id }),
  })),
  ...question_banks.map((bank) => ({
    kind: 'brush' as const,
    id: bank.id,
    title: bank.title,
    meta: `${formatQuestionBankCardTaxonomy(bank)} · ${bank.question_count ?? 0} 题`,
    open: () => openPath('/question-bank/[id]', { id: bank.id }),
  })),
  ...channels.map(({ id, title, episode_count, subscriber_count }) => ({
    kind: 'channel' as const,
    id,
    title,
    meta: `频道 · ${episode_count} 期${subscriber_count == null ? '' : ` · ${subscriber_count} 订阅`}`,
    open: () => openPath('/channel/[id]', { id }),
  })),
  ...material_folders.map(({ id, title, share_token, fork_count }) => {
    const token = share_token?.trim();
    return {
      kind: 'folder' as const,
      id,
      title,
      meta: `资料${fork_count ? ` · ${fork_count} 人领取` : ''}`,
      open: token ? () => openPath('/folder/shared/[token]', { token }) : undefined,
    };
  }),
];

type Props = {
  recommended: HomeRecommendations;
  /** What a press does in place of opening it. */
  onPress?: () => void;
};

const REPORTED = { study: 'course', brush: 'question_bank', channel: 'channel' } as const;

/** What others learn with. */
export function RecommendedRows({ recommended, onPress }: Props) {
  const rows = useVisible()(rowsOf(recommended), ({ kind }) => REPORTED[kind as keyof typeof REPORTED]);
  return rows.map(({ kind, id, title, meta, open }) => (
    <LearningRow
      key={`${kind} ${id}`}
      mark={{ kind }}
      title={title}
      meta={meta}
      onPress={open && (onPress ?? open)}
    />
  ));
}
