/*
 * Loads one feedback record by its id and lays it out as a page, from category and time down to
 * the official reply. Source and contact are left out where they are blank, while a missing reply
 * gets a placeholder. A missing id and an answer without a record both end at the same notice.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Card, Loaded, Missing, Screen, ThemedText } from '@/components/ui';
import { feedbackApi } from '@/lib/api/feedback';
import { feedbackCategory } from '@/lib/feedback/categories';
import { useLoad } from '@/lib/load';
import { fullTime } from '@/lib/time';

/**
 * A source that isn't listed here is shown by its raw value, so a new one still appears, only
 * without a readable name.
 */
const SOURCES: Record<string, string> = {
  discover_course: '找内容 · 课程',
  discover_bank: '找内容 · 题库',
};
const GONE = '记录不存在或无权查看';

/** What the learner wrote to the makers, and their answer. */
export function FeedbackDetail({ id }: { id: number | null }) {
  // Without an id there are no arguments to ask with. The same test below then puts the notice in
  // the place of Loaded, so that nobody waits for an answer.
  const load = useLoad(feedbackApi.getDetail.orThrow, id && { feedback_id: id });
  return (
    <Screen title="反馈详情">
      {id ? (
        <Loaded whole load={load}>
          {(item) =>
            item ? (
              <ScrollView contentContainerStyle={styles.page}>
                <ThemedText type="hint">
                  {feedbackCategory(item.category)} · {fullTime(item.created_at)}
                </ThemedText>
                {item.source?.trim() ? (
                  <ThemedText type="hint">来源：{SOURCES[item.source] ?? item.source}</ThemedText>
                ) : null}
                <Words title="我的描述" text={item.content} />
                {item.contact?.trim() ? <Words title="联系方式" text={item.contact} /> : null}
                <Words
                  title="官方回复"
                  text={item.official_reply?.trim() || '暂无官方回复，请耐心等待'}
                  time={item.official_reply ? fullTime(item.replied_at) : ''}
                />
              </ScrollView>
            ) : (
              <Missing title={GONE} />
            )
          }
        </Loaded>
      ) : (
        <Missing title={GONE} />
      )}
    </Screen>
  );
}

/**
 * An empty time counts as none, which is how the reply's card goes without a date when there is no
 * reply.
 */
const Words = ({ title, text, time }: { title: string; text: string; time?: string }) => (
  <View style={styles.part}>
    <ThemedText style={styles.title}>{title}</ThemedText>
    <Card style={styles.card}>
      <ThemedText selectable style={styles.text}>
        {text}
      </ThemedText>
      {time ? <ThemedText type="hint">{time}</ThemedText> : null}
    </Card>
  </View>
);

const styles = StyleSheet.create({
  page: { gap: 16, padding: 16 },
  part: { gap: 8 },
  title: { fontSize: 15, fontWeight: '700' },
  card: { gap: 6, padding: 14 },
  text: { fontSize: 15, lineHeight: 23 },
});
