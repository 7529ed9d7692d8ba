/*
 * Fills the shared JoinPage with study groups: the texts, the two requests and a card for each
 * side. JoinPage owns both lists; the cards call the server and, once it has answered, hand the
 * changed fields back through change or join. A failed call therefore leaves the lists as they
 * were. Creating and entering a group both lead to the same notice that these pages are still to
 * come.
 */
import { StyleSheet, View } from 'react-native';
import { Button, Icon, Pill, ThemedText } from '@/components/ui';
import { type StudyGroup, studyGroupApi } from '@/lib/api/study-groups';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { JoinHead, JoinPage } from './JoinPage';

/**
 * Shared by the button in the header, the empty state and the enter button of each joined group.
 */
const tellComing = () => alert('敬请期待', '学习小组正在对接服务端，创建与详情页即将开放。');

/** Groups that study together, and remind each other every day. */
export const GroupsPage = () => (
  <JoinPage<StudyGroup>
    title="小组"
    right={<Button small icon="add" title="创建" onPress={tellComing} />}
    mineTitle="我的小组"
    foundTitle="发现小组"
    categories={['考研', '四六级', '编程', '考公', '语言', '其他']}
    getMine={studyGroupApi.getMyGroups}
    getFound={studyGroupApi.getDiscoverGroups}
    noneFound="该分类暂无小组"
    none={{
      icon: 'people-outline',
      title: '还没有加入小组',
      description: '创建或加入一个学习小组，和同伴一起进步',
      ctaLabel: '创建小组',
      onCtaPress: tellComing,
    }}
    renderMine={(group, change) => <OwnGroup group={group} change={change} />}
    renderFound={(group, join) => <FoundGroup group={group} join={join} />}
  />
);

/**
 * Takes only the fields that differ; JoinPage merges them into the group. The same shape serves
 * change, which updates a joined group in place, and join, which moves a found one over.
 */
type Change = (fields: Partial<StudyGroup>) => unknown;

/**
 * A component and not a plain render function, because useBusy needs a place of its own for each
 * card while JoinPage maps over a list of changing length.
 */
function OwnGroup({ group, change }: { group: StudyGroup; change: Change }) {
  const { id, icon, name, description, member_count, today_checkin_count, my_streak, my_checked_today } =
    group;
  // Holds the busy state of this one card's button, so a check-in under way does not mark the
  // other groups as busy.
  const checking = useBusy(
    async () => {
      // Awaited before anything changes: if it rejects, the call to change is never reached and
      // the button stays.
      const answer = await studyGroupApi.checkinGroup({ group_id: id });
      // Updates the card without loading the list again. A missing my_streak in the answer keeps
      // the old one, and the day's count grows by one only if this group was not yet checked in: 4
      // becomes 5, while an already checked group stays at 4. Setting my_checked_today swaps the
      // button for the done mark.
      change({
        my_checked_today: true,
        my_streak: answer.my_streak ?? my_streak,
        today_checkin_count: today_checkin_count + Number(!my_checked_today),
      });
    },
    { failed: '打卡失败' },
  );
  return (
    <>
      <JoinHead icon={icon} title={name} text={description} lines={1} />
      <View style={styles.figures}>
        <Figure value={member_count} name="成员" />
        <Figure value={today_checkin_count} name="今日打卡" />
        <Figure value={my_streak ?? 0} name="我的连续" color="#f59e0b" />
      </View>
      <View style={styles.actions}>
        {my_checked_today ? (
          <View style={styles.done}>
            <Icon name="checkmark-circle" size={18} color="#16a34a" />
            <ThemedText style={styles.doneText}>今日已打卡</ThemedText>
          </View>
        ) : (
          <Button
            small
            icon="flame-outline"
            title="打卡"
            busy={checking.busy}
            onPress={checking.run}
            style={styles.wide}
          />
        )}
        <Button small kind="soft" leads title="进入" onPress={tellComing} style={styles.wide} />
      </View>
    </>
  );
}

/**
 * Without a colour the style entry is null, which React Native ignores, so the number keeps the
 * theme's text colour.
 */
const Figure = ({ value, name, color }: { value: number; name: string; color?: string }) => (
  <View style={styles.figure}>
    <ThemedText style={[styles.value, color ? { color } : null]}>{value}</ThemedText>
    <ThemedText type="hint">{name}</ThemedText>
  </View>
);

/**
 * A member_limit of 0 or none shows the bare number of members; with 12 members and a limit of 50
 * it reads 12/50.
 */
function FoundGroup({ group, join }: { group: StudyGroup; join: Change }) {
  const { id, icon, name, description, category, member_count, member_limit, streak_days } = group;
  const { accentText, softBackground } = usePalette();
  const joining = useBusy(
    async () => {
      // The streak comes from the server's answer, as the found group does not tell how the
      // learner stands in it.
      const { my_streak } = await studyGroupApi.joinGroup({ group_id: id });
      // Runs only after the server has accepted. It takes the card out of the found list and adds
      // the group to the learner's own, so it carries all that OwnGroup shows differently: the
      // streak, an open check-in for today and the learner as one more member, 12 becoming 13.
      join({ is_joined: true, my_streak, my_checked_today: false, member_count: member_count + 1 });
    },
    { failed: '加入失败' },
  );
  return (
    <>
      <JoinHead
        icon={icon}
        title={name}
        tag={category ? <Pill label={category} color={accentText} fill={softBackground} /> : null}
        text={description}
        lines={2}
      />
      <View style={styles.actions}>
        <ThemedText type="hint" style={styles.facts}>
          {member_limit ? `${member_count}/${member_limit}` : member_count} 人 · 连续 {streak_days} 天
        </ThemedText>
        <Button small title="加入" label={`加入，${name}`} busy={joining.busy} onPress={joining.run} />
      </View>
    </>
  );
}

/**
 * Check-in button, done mark and enter button all take flex 1, so the row keeps its halves when
 * the button gives way to the mark.
 */
const styles = StyleSheet.create({
  figures: { flexDirection: 'row' },
  figure: { flex: 1, alignItems: 'center' },
  value: { fontSize: 18, fontWeight: '700' },
  actions: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  wide: { flex: 1 },
  done: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  doneText: { fontSize: 13, fontWeight: '600', color: '#16a34a' },
  facts: { flex: 1 },
});
