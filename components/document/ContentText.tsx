import { StyleSheet } from 'react-native';
import { EmptyState, Loaded, LongText } from '@/components/ui';
import type { ContentText as Told } from '@/lib/library/content-text';
import type { Load } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  load: Load<Told>;
  isMarkdown: boolean;
  /** What to say of a content that has neither a text nor a file. */
  missing: string;
};

/** What a content says, as a page to read. */
export function ContentText({ load, isMarkdown, missing }: Props) {
  const { cardBackground } = usePalette();
  return (
    <Loaded whole load={load}>
      {({ text }) =>
        text === null ? (
          <EmptyState icon="document-text-outline" title={missing} />
        ) : (
          <LongText
            isMarkdown={isMarkdown}
            textStyle={styles.text}
            contentContainerStyle={[styles.card, { backgroundColor: cardBackground }]}
          >
            {text || '(空内容)'}
          </LongText>
        )
      }
    </Loaded>
  );
}

const styles = StyleSheet.create({
  card: { margin: 16, padding: 16, borderRadius: 14 },
  text: { fontSize: 15, lineHeight: 24 },
});
