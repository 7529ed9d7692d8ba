import { StyleSheet, View } from 'react-native';
import { Icon, Tap, ThemedErrorBanner, ThemedText } from '@/components/ui';
import { getGuestHomeRecommendations, type HomeLearningFeedItem } from '@/lib/api/home';
import { hasSome, ONE_EACH, recommendations } from '@/lib/home/recommended';
import { feedIsOnlyOnboardingGuideCourses } from '@/lib/home/rows';
import { useLoad } from '@/lib/load';
import { openLanding, openTab } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { RecommendedRows } from './RecommendedRows';
import { SectionHead } from './SectionHead';

const discover = () => openTab('/(tabs)/explore');

type Props = { isGuest: boolean; items: HomeLearningFeedItem[] };

/** What stands below a feed that holds little or nothing yet: what others learn with, and the way to more. */
export function NothingYet({ isGuest, items }: Props) {
  const hasOnlyGuide = feedIsOnlyOnboardingGuideCourses(items);
  const isBeginner = !isGuest && (!items.length || hasOnlyGuide);
  const forGuests = useLoad(getGuestHomeRecommendations.orThrow, isGuest && ONE_EACH);
  const forBeginners = useLoad(recommendations, isBeginner ? undefined : false);
  const load = isGuest ? forGuests : forBeginners;
  if (!isGuest && !isBeginner) return null;
  if (!load.data)
    return load.error ? (
      <ThemedErrorBanner message="推荐内容加载失败，请检查网络后重试" onRetry={load.reload} />
    ) : null;

  const recommended = hasSome(load.data) ? load.data : null;
  return (
    <View>
      {hasOnlyGuide ? (
        <View style={styles.end}>
          <ThemedText type="hint">暂时没有更多内容啦，</ThemedText>
          <Tap onPress={discover}>
            <ThemedText type="link" style={styles.discover}>
              去发现页逛逛&gt;
            </ThemedText>
          </Tap>
        </View>
      ) : null}
      {isGuest ? (
        <Introduction
          title={recommended ? '还没有学习内容，为你推荐这些：' : load.data.headline}
          line={recommended ? '登录后查看我的学习内容' : load.data.subline}
        />
      ) : recommended ? (
        <SectionHead title="热门内容推荐" link="更多 ›" onPress={discover} />
      ) : null}
      {recommended ? (
        <RecommendedRows recommended={recommended} onPress={isGuest ? openLanding : undefined} />
      ) : hasOnlyGuide ? null : (
        <Hint isGuest={isGuest} />
      )}
    </View>
  );
}

type Words = { title?: string | null; line?: string | null };
const Introduction = ({ title, line }: Words) => (
  <View style={styles.introduction}>
    {title ? <ThemedText style={styles.title}>{title}</ThemedText> : null}
    {line ? <ThemedText type="hint">{line}</ThemedText> : null}
  </View>
);

function Hint({ isGuest }: { isGuest: boolean }) {
  const { primary } = usePalette();
  return (
    <View style={styles.hint}>
      <Icon name="sparkles-outline" size={32} color={primary} />
      <ThemedText type="hint" style={styles.middle}>
        {isGuest ? '登录后可上传资料、加入课程并同步学习进度' : '上传资料或加入课程，开始你的学习之旅'}
      </ThemedText>
      <Tap onPress={isGuest ? openLanding : discover}>
        <ThemedText type="link">{isGuest ? '去登录 ›' : '去发现 ›'}</ThemedText>
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  end: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginVertical: 14 },
  discover: { fontSize: 13, textDecorationLine: 'underline' },
  introduction: { gap: 4, paddingHorizontal: 16, paddingBottom: 10 },
  title: { fontSize: 15, fontWeight: '600' },
  hint: { alignItems: 'center', gap: 10, padding: 24 },
  middle: { textAlign: 'center' },
});
