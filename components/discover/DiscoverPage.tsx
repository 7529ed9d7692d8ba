/*
 * Shows one of three panels below a shared search box and segment bar. The open segment isn't kept
 * in state but worked out from the address's tab parameter, and a press on the bar writes that
 * parameter back. The kind for the study panel is state here, since one tab value asks for a kind
 * as well as a segment. The create sheet hangs below the panels and is opened by the floating
 * button.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppStorePanel } from '@/components/apps/AppStorePanel';
import { ContentRequestsPanel } from '@/components/requests/ContentRequestsPanel';
import {
  Column,
  FloatingButton,
  Icon,
  Segments,
  SmartKeyboardAvoidingView,
  Tap,
  ThemedText,
  useSafeAreaInsets,
} from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import type { DiscoverKind } from '@/lib/discover/categories';
import { openPath } from '@/lib/navigation';
import { useTextParam } from '@/lib/route-params';
import { usePalette } from '@/lib/theme/use-theme';
import { CreateSheet } from './CreateSheet';
import { StudyDiscoverPanel } from './StudyDiscoverPanel';

type Segment = 'study' | 'tool' | 'plaza';
const SEGMENTS: { value: Segment; label: string }[] = [
  { value: 'study', label: '学习' },
  { value: 'tool', label: '工具' },
];
// Runs once at load, before any render reads the list, and puts 需求 last in the bar.
if (!IS_ANDROID_TEMP) SEGMENTS.push({ value: 'plaza', label: '需求' });

/** What links call the segments. */
const ASKED: Record<string, Segment> = {
  content: 'study',
  practice: 'study',
  study: 'study',
  tool: 'tool',
  plaza: 'plaza',
};

/** What others have made public, the tools, and what learners wish for. */
export function DiscoverPage() {
  const { top, bottom } = useSafeAreaInsets();
  const { pageBackground, cardBackground, softBackground, border, mutedIcon } = usePalette();
  // The address says what is open, so that each link opens its segment however often it is pressed.
  const asked = useTextParam('tab');
  // A missing or unknown tab opens the study segment. For instance, content, practice and study
  // all give study, and so does a word that isn't in the table.
  const segment = ASKED[asked] ?? 'study';
  const [kind, setKind] = useState<DiscoverKind>('all');
  // Set during render, so React renders again with bank before the panel is shown with the old
  // kind. The second condition ends the loop: once kind is bank, nothing more is set. A kind
  // picked inside the panel isn't reported here, so it stands even while the address still says
  // practice.
  if (asked === 'practice' && kind !== 'bank') setKind('bank');
  const [isCreating, setCreating] = useState(false);
  // The study panel reads initialKind only when it mounts, so its key is the kind: going from all
  // to bank mounts a new one. Pressing the segment that is already open leaves the address as it
  // is. The button's distance from the edge counts at most 12 of the safe area: an inset of 34
  // gives 12 + 16 = 28, and none gives 16.
  return (
    <SmartKeyboardAvoidingView style={[styles.page, { backgroundColor: pageBackground }]}>
      <View
        style={[styles.head, { paddingTop: top + 10, backgroundColor: cardBackground, borderColor: border }]}
      >
        <Column style={styles.headColumn}>
          <Tap
            label="搜索课程、题库、工具…"
            onPress={() => openPath('/explore/market-search')}
            style={[styles.search, { backgroundColor: softBackground }]}
          >
            <Icon name="search-outline" size={16} color={mutedIcon} />
            <ThemedText type="hint">搜索课程、题库、工具…</ThemedText>
          </Tap>
          <Segments
            options={SEGMENTS}
            value={segment}
            onChange={(tab) => tab !== segment && router.setParams({ tab })}
          />
        </Column>
      </View>
      <Column style={styles.page}>
        {segment === 'study' ? <StudyDiscoverPanel key={kind} initialKind={kind} /> : null}
        {segment === 'tool' ? <AppStorePanel /> : null}
        {segment === 'plaza' ? <ContentRequestsPanel /> : null}
        {segment === 'plaza' ? null : (
          <FloatingButton
            icon="add"
            label="创建"
            onPress={() => setCreating(true)}
            bottom={Math.min(bottom, 12) + 16}
          />
        )}
      </Column>
      <CreateSheet visible={isCreating} onClose={() => setCreating(false)} />
    </SmartKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  head: { paddingBottom: 10, borderBottomWidth: StyleSheet.hairlineWidth },
  headColumn: { gap: 10, paddingHorizontal: 16 },
  search: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    borderRadius: 18,
    paddingHorizontal: 14,
  },
});
