/*
 * Lists the content items made from a document, with chips to filter them by kind and a button
 * that steps through the sort orders. The loaded items first pass through the function from
 * useVisible; madeOptions then derives the chips from what is left, and shownMade gives the rows
 * for the picked kind and order. Both choices are state of MadeList, so they last only as long as
 * it is mounted. Each row opens its item and carries a button to report it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ReportButton } from '@/components/report/ReportButton';
import { Card, ChipRow, Icon, Loaded, Tap, ThemedText } from '@/components/ui';
import type { ContentItem } from '@/lib/api/library';
import { useVisible } from '@/lib/hidden-content';
import { MADE_SORTS, madeLook, madeOptions, shownMade } from '@/lib/library/made';
import { openContent } from '@/lib/library/open-content';
import type { Load } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';

/** What was made from the document, by kind and in the learner's order. */
export function MadeList({ load }: { load: Load<ContentItem[]> }) {
  const visible = useVisible();
  // Filtered before the sort button and Loaded look at it, so that both judge by what the learner
  // may see. Without data the value stays undefined and isn't turned into an empty list, which
  // would read as nothing made.
  const items = load.data && visible(load.data, 'pdf_ai_result');
  const [kind, setKind] = useState('all');
  // An index into MADE_SORTS, which has to stay within its length.
  const [sort, setSort] = useState(0);
  return (
    <View style={styles.section}>
      <View style={styles.head}>
        <ThemedText type="heading">生成内容列表</ThemedText>
        {items?.length ? <SortButton sort={sort} onSort={setSort} /> : null}
      </View>
      <Loaded load={{ ...load, data: items }} empty={{ icon: 'layers-outline', title: '暂无处理记录' }}>
        {(all) => {
          // Built from the visible items on each render, so the chosen kind can drop out of the
          // options. The picked value then falls back to 'all' while the kind in state is kept,
          // and the old choice applies again if such an item returns.
          const options = madeOptions(all);
          // The last of a kind may have gone.
          const picked = options.some(({ value }) => value === kind) ? kind : 'all';
          return (
            <>
              <ChipRow options={options} value={picked} onChange={setKind} style={styles.chips} />
              <ThemedText type="hint" style={[styles.hint, styles.list]}>
                筛选类型；点标题右侧可切换排序。「全部」为合并列表，按当前排序显示。
              </ThemedText>
              <Card style={styles.list}>
                {shownMade(all, picked, sort).map((item, place) => (
                  <MadeRow key={item.id} item={item} divided={place > 0} />
                ))}
              </Card>
            </>
          );
        }}
      </Loaded>
    </View>
  );
}

function SortButton({ sort, onSort }: { sort: number; onSort: (sort: number) => void }) {
  const { accentText } = usePalette();
  // The remainder leads from the last order back to the first: with three orders, index 2 gives (2
  // + 1) % 3 = 0.
  return (
    <Tap onPress={() => onSort((sort + 1) % MADE_SORTS.length)} style={styles.sort}>
      <Icon name="swap-vertical-outline" size={16} color={accentText} />
      <ThemedText type="link" style={styles.sortText}>
        {MADE_SORTS[sort]?.label}
      </ThemedText>
    </Tap>
  );
}

/** One of the things made from the document, with a way to report it. */
function MadeRow({ item, divided }: { item: ContentItem; divided: boolean }) {
  const { icon, mutedIcon, border } = usePalette();
  // The mark's background appends 14 to this color as an alpha byte, which works only for a
  // six-digit hex value. 0x14 is 20 of 255, or about 8 percent.
  const { label, color, glyph } = madeLook(item);
  // An empty label or date is dropped, so that no separator is left dangling in the spoken label
  // or the visible line.
  const facts = [label, item.formatted_date].filter(Boolean);
  // The report button stands beside the Tap and not inside it, which keeps reporting apart from
  // opening. Its target type is the same 'pdf_ai_result' that MadeList gives to visible, so the
  // two have to change together.
  return (
    <View style={[styles.row, divided && { borderTopWidth: StyleSheet.hairlineWidth, borderColor: border }]}>
      <Tap label={[item.title, ...facts].join('，')} onPress={() => openContent(item)} style={styles.main}>
        <View style={[styles.mark, { backgroundColor: `${color}14` }]}>
          <Icon name={glyph} size={20} color={color} />
        </View>
        <View style={styles.words}>
          <ThemedText numberOfLines={1} style={styles.name}>
            {item.title}
          </ThemedText>
          <ThemedText type="hint" numberOfLines={1} style={styles.hint}>
            {facts.join('  ·  ')}
          </ThemedText>
        </View>
      </Tap>
      <ReportButton targetType="pdf_ai_result" targetId={item.id} size={14} color={icon} />
      <Icon name="chevron-forward" size={18} color={mutedIcon} />
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 10 },
  head: {
    marginHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  chips: { paddingHorizontal: 16 },
  list: { marginHorizontal: 16 },
  sort: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  sortText: { fontSize: 13 },
  hint: { fontSize: 12 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingRight: 12 },
  main: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 12,
    paddingVertical: 12,
  },
  mark: { width: 38, height: 38, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1 },
  name: { fontSize: 15 },
});
