/*
 * Shows another person's profile card above two tabs, one for their public courses and one for
 * their question banks. The profile and both lists load separately, so one can fail or arrive late
 * without holding back the others. Both lists pass through the filter for hidden content before
 * they are counted or drawn. Until the profile arrives, the card makes do with the nickname and
 * picture passed in.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  Card,
  Chip,
  EmptyState,
  FoldableText,
  ListRow,
  Loaded,
  NOTHING_YET,
  Pill,
  Screen,
  Segments,
  ThemedErrorBanner,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import { readAvatarGender } from '@/lib/account';
import { getUserPublicProfile } from '@/lib/api/account';
import { getUserPublicCourses, getUserPublicQuestionBanks } from '@/lib/api/discover';
import { useVisible } from '@/lib/hidden-content';
import { isAwaited, isWithdrawn, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { categoryNames } from '@/lib/question-bank/categories';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * The values also type the tab state and are the keys of lists below, so a new tab needs an entry
 * there and a branch in the page.
 */
const TABS = [
  { value: 'courses', label: '课程' },
  { value: 'banks', label: '题库' },
] as const;

/** Known already by whoever leads here. */
type Props = { id: number; nickname: string; avatar: string };

/** Somebody, with what they have made public. */
export function UserProfilePage({ id, nickname, avatar }: Props) {
  const { accentText, softBackground, mutedIcon } = usePalette();
  const profile = useLoad(getUserPublicProfile.orThrow, { id });
  const visible = useVisible();
  const made = useLoad(getUserPublicCourses.orThrow, { id });
  // Only the data is replaced; the error and reload of the load stay as they were. The check
  // before filtering passes missing data through as it is, so a list still loading is not mistaken
  // for an empty one.
  const courses = { ...made, data: made.data && visible(made.data, 'course') };
  const published = useLoad(getUserPublicQuestionBanks.orThrow, { creator_user_id: id });
  // Filtered in the same way as the courses, under its own kind of content.
  const banks = { ...published, data: published.data && visible(published.data, 'question_bank') };
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('courses');
  // The promise covers all three loads, so a pull refreshes the profile and both lists, not just
  // the open tab.
  const refreshControl = usePullToRefresh(() =>
    Promise.all([profile.reload(), courses.reload(), banks.reload()]),
  );
  const gender = useLoad(readAvatarGender).data;
  // Missing until the profile has loaded. The card uses this to tell "not known yet" from "known
  // to be empty": the introduction shows NOTHING_YET in the first case and 暂无介绍 in the second.
  const shown = profile.data;
  // A withdrawn profile replaces the whole page, lists included. This return has to stay below the
  // hooks, since React needs the same hooks in the same order on every render.
  if (isWithdrawn(profile.error))
    return (
      <Screen title="用户主页">
        <Loaded whole load={profile}>
          {() => null}
        </Loaded>
      </Screen>
    );
  // A badge of only spaces trims to an empty string and draws no pill.
  const badge = shown?.user_badge?.trim();
  // The chips and the tabs both look up their counts here by tab value. Three courses give "课程
  // (3)" and a loaded but empty list gives "课程 (0)", because an empty array is truthy; before
  // loading, the label stands alone.
  const lists = { courses: courses.data, banks: banks.data };
  // The chips wait until neither list is awaited, so their counts appear together.
  const isLoading = isAwaited(courses) || isAwaited(banks);
  // The name falls back from the loaded nickname to the one passed in and then to 用户. The error
  // banner shows only when there is no profile at all, so a failed refresh leaves the old one in
  // place. Inside the course list, id is the course's and hides the user's.
  return (
    <Screen title="用户主页">
      <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
        <Card style={styles.person}>
          <Avatar url={shown?.avatar_url ?? avatar} gender={gender} size={64} />
          <View style={styles.words}>
            <ThemedText numberOfLines={2} style={styles.name}>
              {shown?.nickname?.trim() || nickname || '用户'}
            </ThemedText>
            {badge ? <Pill label={badge} color={accentText} fill={softBackground} /> : null}
            <View style={styles.counts}>
              {isLoading
                ? null
                : TABS.map(({ value, label }) => (
                    <Chip
                      key={value}
                      role="button"
                      label={label}
                      count={lists[value]?.length}
                      picked={false}
                      onPress={() => setTab(value)}
                    />
                  ))}
            </View>
            <FoldableText
              text={shown ? shown.user_desc?.trim() || '暂无介绍' : NOTHING_YET}
              style={[styles.about, { color: mutedIcon }]}
            />
          </View>
        </Card>
        {profile.error && !shown ? (
          <ThemedErrorBanner message="加载用户主页失败" onRetry={profile.reload} />
        ) : null}
        <Segments
          options={TABS.map(({ value, label }) => ({
            value,
            label: lists[value] ? `${label} (${lists[value].length})` : label,
          }))}
          value={tab}
          onChange={setTab}
        />
        {tab === 'courses' ? (
          <Loaded load={courses}>
            {(list) =>
              list.length ? (
                <Card>
                  {list.map(({ id, icon, title, category, learner_count, node_count }, place) => (
                    <ListRow
                      key={id}
                      divided={place > 0}
                      left={<ThemedText style={styles.icon}>{icon || '📘'}</ThemedText>}
                      title={title}
                      subtitle={`${category || '课程'} · ${learner_count ?? 0} 人学习 · ${node_count ?? 0} 节`}
                      onPress={() => openPath('/course/[id]', { id })}
                    />
                  ))}
                </Card>
              ) : (
                <EmptyState icon="library-outline" title="暂无公开课程" />
              )
            }
          </Loaded>
        ) : (
          <Loaded load={banks}>
            {(list) =>
              list.length ? (
                <Card>
                  {list.map((bank, place) => (
                    <ListRow
                      key={bank.id}
                      divided={place > 0}
                      left={<ThemedText style={styles.icon}>{bank.icon || '🎯'}</ThemedText>}
                      title={bank.title}
                      subtitle={`${categoryNames(bank) || '题库'} · ${bank.question_count ?? 0} 道题`}
                      onPress={() => openPath('/question-bank/[id]', { id: bank.id })}
                    />
                  ))}
                </Card>
              ) : (
                <EmptyState icon="help-circle-outline" title="暂无公开题库" />
              )
            }
          </Loaded>
        )}
      </ScrollView>
    </Screen>
  );
}

/**
 * The minimum height of counts reserves the row while the chips are held back, so the text below
 * does not jump when they come.
 */
const styles = StyleSheet.create({
  about: { fontSize: 13, lineHeight: 19 },
  page: { gap: 12, padding: 16 },
  person: { flexDirection: 'row', alignItems: 'center', gap: 14, padding: 16 },
  words: { flex: 1, gap: 4, alignItems: 'flex-start' },
  counts: { minHeight: 32, flexDirection: 'row', gap: 8 },
  name: { fontSize: 19, lineHeight: 26, fontWeight: '700' },
  icon: { fontSize: 22, lineHeight: 30 },
});
