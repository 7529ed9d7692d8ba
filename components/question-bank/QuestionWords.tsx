import { Image, StyleSheet } from 'react-native';
import { ThemedText } from '@/components/ui';
import { passagesOf } from '@/lib/practice/question-text';
import { PICTURE_LOOK, useColorScheme } from '@/lib/theme/use-theme';

type Props = { html?: string | null; picture?: string | null; none?: string };

/** What a question, its answer or its explanation says, and the pictures in it, without looks of its own. */
export function QuestionWords({ html, picture, none = '' }: Props) {
  const passages = passagesOf(html ?? '');
  return (
    <>
      {passages.length ? null : <ThemedText style={styles.text}>{none}</ThemedText>}
      {passages.map((passage, place) =>
        typeof passage === 'string' ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: the passages of a text never change places.
          <ThemedText key={place} selectable style={styles.text}>
            {passage.trim()}
          </ThemedText>
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: see above.
          <QuestionPicture key={place} uri={passage.uri} label={passage.alt || '题目配图'} />
        ),
      )}
      <QuestionPicture uri={picture} label="题目配图" />
    </>
  );
}

type PictureProps = { uri?: string | null; label: string; height?: number };

export function QuestionPicture({ uri, label, height = 200 }: PictureProps) {
  const look = PICTURE_LOOK[useColorScheme()];
  if (!uri) return null;
  return (
    <Image
      source={{ uri }}
      resizeMode="contain"
      aria-label={label}
      style={[styles.picture, look, { height }]}
    />
  );
}

const styles = StyleSheet.create({
  text: { fontSize: 15, lineHeight: 23 },
  picture: { width: '100%', borderRadius: 8 },
});
