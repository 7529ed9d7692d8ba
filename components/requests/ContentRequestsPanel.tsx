/*
 * Turns the learner's choice of tab, scope, status and order into one filter for `RequestList`,
 * and leads to the page where a new wish is written. `preset` sets the tab and the scope at the
 * start and again each time it changes. Between such changes the learner's own choices stand.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, ChipRow, Segments, useSafeAreaInsets } from '@/components/ui';
import { openPath } from '@/lib/navigation';
import { WISH_KINDS, type WishKind } from '@/lib/requests/board';
import { FilterChip } from './FilterChip';
import { RequestList } from './RequestList';

type Scope = 'all' | 'course' | 'bank';

/**
 * `as const` keeps the values as literals, so the chip row deals in `Scope` and not in any string.
 */
const SCOPES = [
  { value: 'all', label: '全部' },
  { value: 'course', label: '课程' },
  { value: 'bank', label: '题库' },
] as const;
/**
 * The part of the filter that each scope adds. It is looked up by scope, so a new scope needs an
 * entry here as well as a chip above.
 */
const ASKED = {
  all: { discover_only: true },
  course: { category: 'discover_course' },
  bank: { category: 'discover_bank' },
};

/**
 * Anything but the two known names gives `all`, including no preset and `feature`, which concerns
 * the tab.
 */
const scopeOf = (preset?: string): Scope => (preset === 'course' || preset === 'bank' ? preset : 'all');

/** Where learners wish for content that isn't there, or for features, and vote for each other's wishes. */
export function ContentRequestsPanel({ preset }: { preset?: string }) {
  const { bottom } = useSafeAreaInsets();
  const [tab, setTab] = useState<WishKind>(preset === 'feature' ? 'feature' : 'content');
  const [scope, setScope] = useState(scopeOf(preset));
  // Starts on, so the list opens with wishes not yet fulfilled.
  const [isPending, setPending] = useState(true);
  const [sort, setSort] = useState<'votes' | 'newest'>('votes');
  // The preset last taken over, kept so that a change can be noticed.
  const [applied, apply] = useState(preset);
  // Done while rendering rather than in an effect, so React starts over before the list is drawn
  // with the old filter. `apply` has to be called, or the condition would stay true and the
  // renders never end. A learner who arrives with `bank` and picks `course` keeps it, as the
  // preset hasn't changed; a later `feature` switches the tab and sets the scope back to `all`.
  if (preset !== applied) {
    apply(preset);
    setTab(preset === 'feature' ? 'feature' : 'content');
    setScope(scopeOf(preset));
  }

  // Fills the gap in the text for an empty list.
  const wished = tab === 'feature' ? '功能' : '找内容';
  // Features have a page of their own. For content, only the `bank` scope names the question bank
  // as its source; both `all` and `course` go as `discover_course`.
  const submit = () => {
    if (tab === 'feature') openPath('/tools/feature-requests');
    else openPath('/my/feedback', { source: scope === 'bank' ? 'discover_bank' : 'discover_course' });
  };
  // On the feature tab `feature_only` takes the place of the scope's part of the filter. The scope
  // itself is kept, so coming back to the content tab finds it as it was left.
  return (
    <View style={styles.panel}>
      <View style={styles.filters}>
        <Segments options={WISH_KINDS} value={tab} onChange={setTab} />
        <View style={styles.bar}>
          {tab === 'content' ? <ChipRow filled options={SCOPES} value={scope} onChange={setScope} /> : null}
          <View style={styles.marks}>
            <FilterChip
              role="checkbox"
              icon="funnel-outline"
              label="未实现"
              isOn={isPending}
              onPress={() => setPending(!isPending)}
            />
            <View role="radiogroup" aria-label="排序" style={styles.sorts}>
              <FilterChip
                icon="flame-outline"
                label="热"
                isOn={sort === 'votes'}
                onPress={() => setSort('votes')}
              />
              <FilterChip
                icon="time-outline"
                label="新"
                isOn={sort === 'newest'}
                onPress={() => setSort('newest')}
              />
            </View>
          </View>
        </View>
      </View>
      <RequestList
        filter={{
          sort,
          pending_only: isPending,
          limit: 80,
          ...(tab === 'feature' ? { feature_only: true } : ASKED[scope]),
        }}
        empty={{
          icon: 'clipboard-outline',
          title: '还没有诉求',
          description: isPending
            ? `暂无未实现的${wished}诉求，或关闭「未实现」筛选`
            : '成为第一个提需求的人吧',
        }}
      />
      <Button
        small
        icon="add"
        title="提需求"
        onPress={submit}
        style={[styles.create, { bottom: bottom + 16 }]}
      />
    </View>
  );
}

/**
 * `create` floats over the list in the corner of the panel. Its distance from the bottom is added
 * in the markup, as it depends on the device: an inset of 34 puts it at 50.
 */
const styles = StyleSheet.create({
  panel: { flex: 1 },
  filters: { gap: 8, paddingHorizontal: 16, paddingTop: 10, paddingBottom: 4 },
  bar: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 4 },
  marks: { flexDirection: 'row', gap: 6, marginLeft: 'auto' },
  sorts: { flexDirection: 'row', gap: 6 },
  create: {
    position: 'absolute',
    right: 16,
    minHeight: 44,
    borderRadius: 22,
    boxShadow: '0 6px 16px rgba(15, 23, 42, 0.2)',
  },
});
