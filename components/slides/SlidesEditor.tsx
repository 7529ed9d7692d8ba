import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ChipRow, EmptyState, HeaderButton, Loaded, Screen, ThemedText } from '@/components/ui';
import type { Slide, SlidesDeck } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { useChangedElsewhere } from '@/lib/library/use-changed-elsewhere';
import { useLoad } from '@/lib/load';
import { backTo, leaveFor } from '@/lib/navigation';
import { choose } from '@/lib/platform/dialog';
import { parseSlidesDeckJson } from '@/lib/slides/deck';
import { blankSlide, editable } from '@/lib/slides/edit';
import { SLIDE_LAYOUT_OPTIONS, SLIDE_THEME_OPTIONS } from '@/lib/slides/looks';
import { useBusy } from '@/lib/use-busy';
import { useLeaving, useUnsaved } from '@/lib/use-unsaved';
import { SlideFields } from './SlideFields';

type Props = { contentId: number; nodeId: number | null; title: string };

/** The theme of a deck, and what stands on its slides. */
export function SlidesEditor({ contentId, nodeId, title }: Props) {
  const navigation = useNavigation();
  const load = useLoad(studyApi.getContent, { content_id: contentId, node_id: nodeId });
  const { changed, keep, letGo } = useUnsaved<SlidesDeck>('slides');
  const viewer = { pathname: '/slides-viewer' as const, params: { contentId, nodeId: nodeId ?? '', title } };
  const leave = useLeaving('离开编辑？', { isChanged: changed !== null, letGo }, viewer);
  const elsewhere = useChangedElsewhere(load.data, changed !== null);
  const [index, setIndex] = useState(0);

  const stored = parseSlidesDeckJson(load.data?.text_content);
  const deck = changed ?? (stored && editable(stored));
  const slide = deck?.slides[index];
  // Another layout begins empty; whoever goes back to the one before finds its words again.
  const [left, leaveBehind] = useState<Record<string, Slide>>({});

  const saving = useBusy(
    async () => {
      if (!deck || !(await elsewhere.mayReplace(contentId))) return;
      const text_content = JSON.stringify(deck);
      await studyApi.updateSlidesDeck({ content_id: contentId, ...deck });
      elsewhere.hasSaved(text_content);
      await load.change((content) => ({ ...content, text_content }));
      if (!letGo(deck) || !navigation.isFocused()) return;
      await choose({ title: '已保存', choices: [{ label: '确定', value: true }] });
      // A browser's own way back leads past the notice.
      if (navigation.isFocused()) leaveFor(viewer);
    },
    { failed: '保存失败', otherwise: '服务端校验未通过或网络错误，请检查版式与字数' },
  );

  function put(changed: Slide) {
    if (deck) keep({ ...deck, slides: deck.slides.toSpliced(index, 1, changed) });
  }
  return (
    <Screen
      title={title}
      onBack={leave ?? backTo(viewer)}
      right={<HeaderButton title="保存" busy={saving.busy} disabled={!slide} onPress={saving.run} />}
    >
      <Loaded whole load={load}>
        {({ content_format }) =>
          deck && slide ? (
            <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
              <ThemedText type="label" style={styles.label}>
                全局主题
              </ThemedText>
              <ChipRow
                inset={16}
                options={SLIDE_THEME_OPTIONS.map(({ key, label }) => ({ value: key, label }))}
                value={deck.theme}
                onChange={(theme) => keep({ ...deck, theme })}
              />
              <ThemedText type="label" style={styles.label}>
                幻灯片 ({deck.slides.length})
              </ThemedText>
              <ChipRow
                inset={16}
                options={deck.slides.map((_, place) => ({ value: place, label: String(place + 1) }))}
                value={index}
                onChange={setIndex}
              />
              <ThemedText type="label" style={styles.label}>
                版式
              </ThemedText>
              <ChipRow<Slide['layout']>
                wrap
                options={SLIDE_LAYOUT_OPTIONS.map(({ key, label }) => ({ value: key, label }))}
                value={slide.layout}
                onChange={(layout) => {
                  if (layout === slide.layout || layout === 'custom') return;
                  leaveBehind({ ...left, [`${index} ${slide.layout}`]: slide });
                  put(left[`${index} ${layout}`] ?? blankSlide(layout, index));
                }}
              />
              <View style={styles.fields}>
                <SlideFields key={`${index} ${slide.layout}`} slide={slide} onChange={put} />
              </View>
            </ScrollView>
          ) : (
            <EmptyState
              icon="easel-outline"
              title={content_format === 'slides' ? '幻灯片数据为空' : '该内容不是幻灯片格式'}
            />
          )
        }
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: 16, gap: 10, paddingBottom: 24 },
  label: { marginTop: 6 },
  fields: { gap: 16, marginTop: 6 },
});
