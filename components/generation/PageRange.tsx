/*
 * Holds the two page-related parts of the generation form: the fields for a range and a strip of
 * small page images. The fields pass raw text up, the parent parses it, and the resulting range
 * comes down to the preview, so the two never speak to each other directly. The preview's only
 * state is the page being looked at in the lightbox.
 */
import { useState } from 'react';
import { FlatList, Image, StyleSheet, View } from 'react-native';
import { ImageLightbox } from '@/components/media/ImageLightbox';
import { Icon, Tap, TextField, ThemedText } from '@/components/ui';
import { type PageRange, previewOf } from '@/lib/generation/options';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * Kept as text, so that an empty or half-typed field can stand as it is until the parent parses
 * it.
 */
type Typed = { start: string; end: string };
type FieldsProps = {
  typed: Typed;
  /**
   * Receives both fields each time, the untouched one copied from typed, so the parent can store
   * the object whole.
   */
  onChange: (typed: Typed) => void;
  /** 0 where it isn't known. */
  pageCount: number;
};

/** From which page to which; empty fields stand for the whole document. */
export function PageRangeFields({ typed, onChange, pageCount }: FieldsProps) {
  // With an unknown page count the total is hidden and the last field hints at 末页 instead of a
  // number.
  return (
    <View style={styles.field}>
      <View style={styles.head}>
        <ThemedText type="label">页码范围</ThemedText>
        {pageCount ? <ThemedText type="hint">共 {pageCount} 页</ThemedText> : null}
      </View>
      <View style={styles.range}>
        <PageField
          label="起始页码"
          placeholder="1"
          value={typed.start}
          onChange={(start) => onChange({ ...typed, start })}
        />
        <ThemedText type="hint">-</ThemedText>
        <PageField
          label="结束页码"
          placeholder={pageCount ? String(pageCount) : '末页'}
          value={typed.end}
          onChange={(end) => onChange({ ...typed, end })}
        />
      </View>
    </View>
  );
}

type FieldProps = { label: string; placeholder: string; value: string; onChange: (typed: string) => void };

/**
 * onChange is taken out and passed as onChangeText, because the field reports plain text and not
 * an event. The rest is spread last and would override the settings before it.
 */
const PageField = ({ onChange, ...field }: FieldProps) => (
  <TextField bare inputMode="numeric" most={5} onChangeText={onChange} style={styles.page} {...field} />
);

/** The chosen pages in small, each to be looked at. */
export function PagePreview({ range, pageImages }: { range: PageRange; pageImages: string[] }) {
  const { border, mutedIcon } = usePalette();
  // previewOf settles which pages appear and what the caption says; an empty list brings up the
  // request to enter a range. Each pageNum serves as a list key, so it has to be unique.
  const { caption, pages } = previewOf(range, pageImages);
  // null keeps the lightbox without an image. Otherwise this is the very item that was pressed.
  const [looked, look] = useState<(typeof pages)[number] | null>(null);
  // A windowSize of 3 keeps about one screenful on either side of the visible one, so a long
  // document doesn't mount all its images together.
  return (
    <View style={[styles.preview, { borderColor: border }]}>
      <ThemedText type="hint">{caption}</ThemedText>
      {pages.length ? (
        <FlatList
          horizontal
          keyboardShouldPersistTaps="handled"
          data={pages}
          keyExtractor={({ pageNum }) => String(pageNum)}
          initialNumToRender={6}
          windowSize={3}
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.pages}
          renderItem={({ item }) => (
            <Tap label={`第 ${item.pageNum} 页`} onPress={() => look(item)}>
              <Image source={{ uri: item.uri }} style={[styles.small, { borderColor: border }]} />
              <ThemedText type="hint" style={styles.number}>
                {item.pageNum}
              </ThemedText>
            </Tap>
          )}
        />
      ) : (
        <View style={styles.none}>
          <Icon name="image-outline" size={24} color={mutedIcon} />
          <ThemedText type="hint">请输入页码范围查看预览</ThemedText>
        </View>
      )}
      <ImageLightbox image={looked} onClose={() => look(null)} />
    </View>
  );
}

/**
 * minWidth 0 lets the two page fields shrink below their natural width, so they share a narrow row
 * instead of overflowing it.
 */
const styles = StyleSheet.create({
  field: { gap: 8 },
  head: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  range: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  page: { flex: 1, minWidth: 0, textAlign: 'center' },
  preview: { gap: 10, padding: 12, borderWidth: 1, borderRadius: 12 },
  none: { alignItems: 'center', gap: 6, paddingVertical: 12 },
  pages: { gap: 8 },
  small: { width: 54, height: 72, borderWidth: StyleSheet.hairlineWidth, borderRadius: 4 },
  number: { fontSize: 11, textAlign: 'center' },
});
