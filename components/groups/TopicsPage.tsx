/*
 * Fills the shared JoinPage with study topics and draws a card for each side. The tables at the
 * top turn the server's words for difficulty, creator and kind of resource into labels, colours
 * and icons. A found topic can be subscribed to, which moves it to the learner's own list; an own
 * topic only shows its facts, so its card takes no change callback.
 */
import { StyleSheet, View } from 'react-native';
import { Button, type IconName, Pill, ThemedText } from '@/components/ui';
import { type StudyTopic, studyGroupApi } from '@/lib/api/study-groups';
import { getRelativeTime } from '@/lib/time';
import { useBusy } from '@/lib/use-busy';
import { JoinHead, JoinPage } from './JoinPage';

/**
 * Keyed by the values of a topic's difficulty. The fill is the same colour with 18 appended as
 * opacity, 24 of 255 or about 9%. The intermediate entry must stay, as Difficulty falls back on
 * it.
 */
const DIFFICULTIES = {
  beginner: { label: '入门', color: '#22c55e', fill: '#22c55e18' },
  intermediate: { label: '进阶', color: '#f59e0b', fill: '#f59e0b18' },
  advanced: { label: '高级', color: '#ef4444', fill: '#ef444418' },
};
/**
 * Keyed by creator_type. The user entry doubles as the fallback for a missing or unknown creator.
 */
const CREATORS = {
  ai: { label: 'AI', color: '#8b5cf6', fill: '#f3e8ff' },
  official: { label: '官方', color: '#0ea5e9', fill: '#e0f2fe' },
  user: { label: '用户', color: '#64748b', fill: '#f1f5f9' },
};
/**
 * Typed by plain string because the server may name a kind that is not listed; whoever looks one
 * up has to expect nothing.
 */
const RESOURCES: Record<string, { icon: IconName; label: string }> = {
  flashcard: { icon: 'albums-outline', label: '闪卡' },
  quiz: { icon: 'help-circle-outline', label: '题目' },
  pdf: { icon: 'document-attach-outline', label: 'PDF' },
  course: { icon: 'library-outline', label: '课程' },
  cloze: { icon: 'text-outline', label: '填空' },
  mindmap: { icon: 'git-network-outline', label: '脑图' },
  article: { icon: 'document-text-outline', label: '文章' },
};
/**
 * Spread into the pills for resources and tags, which carry no meaning by colour.
 */
const GREY = { color: '#64748b', fill: '#f1f5f9' };
/**
 * Limits the resource pills on an own card.
 */
const MOST_SHOWN = 4;

/** Material that belongs together, to follow. */
export const TopicsPage = () => (
  <JoinPage<StudyTopic>
    title="专题"
    mineTitle="我的专题"
    foundTitle="发现更多"
    categories={['考研', '四六级', '编程', '考公', '考证', '语言']}
    getMine={studyGroupApi.getMyTopics}
    getFound={studyGroupApi.getDiscoverTopics}
    noneFound="该分类暂无专题"
    none={{
      icon: 'book-outline',
      title: '还没有订阅专题',
      description: '专题是打包好的学习资料集，包含闪卡、题库、资料等，AI 会帮你安排每日学习任务',
    }}
    renderMine={(topic) => <OwnTopic topic={topic} />}
    renderFound={(topic, join) => <FoundTopic topic={topic} join={join} />}
  />
);

/**
 * Two fallbacks for two cases: the inner one for a topic without a difficulty, the outer one for a
 * value the table doesn't know. Both give the intermediate pill, so spreading never meets
 * undefined.
 */
const Difficulty = ({ topic: { difficulty } }: { topic: StudyTopic }) => (
  <Pill {...(DIFFICULTIES[difficulty ?? 'intermediate'] ?? DIFFICULTIES.intermediate)} />
);

/**
 * The time of the last study is left out, along with its dot, for a topic that has not been
 * studied yet.
 */
const OwnTopic = ({ topic }: { topic: StudyTopic }) => (
  <>
    <JoinHead icon={topic.icon} title={topic.title} lines={1} />
    <View style={styles.row}>
      <Difficulty topic={topic} />
      <ThemedText type="hint">
        {topic.subscriber_count} 人学习
        {topic.last_study_at ? ` · ${getRelativeTime(topic.last_study_at, { days: 365 })}` : ''}
      </ThemedText>
    </View>
    <View style={styles.row}>
      {topic.resources.slice(0, MOST_SHOWN).map(({ type, count }) => {
        // An unknown kind is skipped, but only after the cut to four, so it still uses up a place:
        // with six resources and the second unknown, three pills appear. The type is also the key,
        // so each kind should occur once in a topic.
        const known = RESOURCES[type];
        return known ? (
          <Pill key={type} icon={known.icon} label={`${count} ${known.label}`} {...GREY} />
        ) : null;
      })}
    </View>
  </>
);

/**
 * join takes just the fields that differ, and JoinPage merges them into the topic it moves.
 */
type FoundProps = { topic: StudyTopic; join: (fields: Partial<StudyTopic>) => unknown };

/**
 * Shows at most two tags, and the tag text is the key, so those two should differ. Hours of 0 or
 * none are left out together with their dot.
 */
function FoundTopic({ topic, join }: FoundProps) {
  const { id, icon, title, description, creator_type, tags } = topic;
  const { subscriber_count, total_items, estimated_hours } = topic;
  const joining = useBusy(
    async () => {
      // The answer is not used; that it came without an error is enough. If it fails, join is not
      // reached and the topic stays among the found.
      await studyGroupApi.subscribeTopic({ topic_id: id });
      // The new subscriber is counted here instead of loading again, so 12 becomes 13 on the card
      // that now appears in the learner's own list.
      join({ is_subscribed: true, subscriber_count: subscriber_count + 1 });
    },
    { failed: '订阅失败' },
  );
  return (
    <>
      <JoinHead icon={icon} title={title} text={description} lines={2} />
      <View style={styles.row}>
        <Pill {...(CREATORS[creator_type ?? 'user'] ?? CREATORS.user)} />
        <Difficulty topic={topic} />
        {tags?.slice(0, 2).map((tag) => (
          <Pill key={tag} label={tag} {...GREY} />
        ))}
      </View>
      <View style={styles.row}>
        <View style={styles.facts}>
          <ThemedText type="hint">
            {total_items} 项内容{estimated_hours ? ` · 约 ${estimated_hours}h` : ''}
          </ThemedText>
          <ThemedText type="hint">{subscriber_count} 人学习</ThemedText>
        </View>
        <Button
          small
          icon="add"
          title="订阅"
          label={`订阅，${title}`}
          busy={joining.busy}
          onPress={joining.run}
        />
      </View>
    </>
  );
}

/**
 * Rows wrap, so pills that don't fit move to a new line instead of being squeezed.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  facts: { flex: 1 },
});
