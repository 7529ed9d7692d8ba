import type { ReactNode } from 'react';
import { Image, ScrollView, StyleSheet, View } from 'react-native';
import {
  BottomSheet,
  Button,
  FailureLine,
  Icon,
  type IconName,
  Spinner,
  TextField,
  ThemedText,
} from '@/components/ui';
import type { useLink } from '@/lib/ai-create/use-link';
import { usePalette } from '@/lib/theme/use-theme';

type Props<Preview> = {
  visible: boolean;
  onClose: () => void;
  title: string;
  label: string;
  placeholder: string;
  hint?: string;
  /** Heads what the link led to. */
  heading: string;
  /** Stands there until a link has been read. */
  nothing: string;
  /** Stands there while one is being read. */
  waiting: string;
  link: ReturnType<typeof useLink<Preview>>;
  children: (preview: Preview) => ReactNode;
};

/** Takes a link, shows what it leads to, and what can be made of that. */
export function LinkSheet<Preview>({
  visible,
  onClose,
  title,
  label,
  placeholder,
  hint,
  heading,
  nothing,
  waiting,
  link,
  children,
}: Props<Preview>) {
  const { typed, type, text, preview, error, busy, doing, parse } = link;
  const isReading = doing === 'parse';
  return (
    <BottomSheet visible={visible} title={title} onClose={onClose}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
        <ThemedText type="label">{label}</ThemedText>
        <View style={styles.row}>
          <View style={styles.field}>
            <TextField
              bare
              multiline
              label={label}
              placeholder={placeholder}
              most={1000}
              value={typed}
              onChangeText={type}
              readOnly={busy}
              autoCapitalize="none"
              autoCorrect={false}
              blurOnSubmit
              onSubmitEditing={parse}
              style={styles.input}
            />
          </View>
          <Button title="解析" busy={isReading} disabled={busy || !text} onPress={parse} />
        </View>
        {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
        <FailureLine text={error} />
        <ThemedText type="label">{heading}</ThemedText>
        {preview ? children(preview) : <Nothing text={isReading ? waiting : nothing} isReading={isReading} />}
      </ScrollView>
    </BottomSheet>
  );
}

function Nothing({ text, isReading }: { text: string; isReading: boolean }) {
  const { softBackground } = usePalette();
  const bar = { backgroundColor: softBackground };
  return (
    <View style={styles.nothing}>
      <View style={styles.row}>
        <View style={[styles.cover, bar]}>{isReading ? <Spinner /> : null}</View>
        <View style={styles.lines}>
          {(['92%', '72%', '48%'] as const).map((width) => (
            <View key={width} style={[styles.line, bar, { width }]} />
          ))}
        </View>
      </View>
      <ThemedText type="hint">{text}</ThemedText>
    </View>
  );
}

type FoundProps = { cover?: string | null; icon: IconName; title: string; facts: (string | false)[] };

/** What a link leads to. */
export function FoundMedia({ cover, icon, title, facts }: FoundProps) {
  const { softBackground, mutedIcon } = usePalette();
  return (
    <View style={styles.row}>
      <View style={[styles.cover, { backgroundColor: softBackground }]}>
        {cover ? (
          <Image source={{ uri: cover }} style={StyleSheet.absoluteFill} />
        ) : (
          <Icon name={icon} size={28} color={mutedIcon} />
        )}
      </View>
      <View style={styles.lines}>
        <ThemedText numberOfLines={3} style={styles.title}>
          {title}
        </ThemedText>
        {facts.map((fact) =>
          fact ? (
            <ThemedText key={fact} type="hint">
              {fact}
            </ThemedText>
          ) : null,
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: 10, paddingHorizontal: 20, paddingTop: 8 },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  field: { flex: 1 },
  input: { minHeight: 46, maxHeight: 96 },
  nothing: { gap: 8 },
  cover: {
    width: 112,
    height: 70,
    borderRadius: 10,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  lines: { flex: 1, gap: 4 },
  line: { height: 14, borderRadius: 7, marginVertical: 3 },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600' },
});
