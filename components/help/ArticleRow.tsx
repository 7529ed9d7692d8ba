import { StyleSheet } from 'react-native';
import { ListRow, ThemedText } from '@/components/ui';
import type { HelpArticleSummary } from '@/lib/api/help';
import { openPath } from '@/lib/navigation';

type Props = { article: HelpArticleSummary; divided?: boolean };

/** Leads to a help article. */
export const ArticleRow = ({ article: { slug, icon, title, summary }, divided }: Props) => (
  <ListRow
    divided={divided}
    left={<ThemedText style={styles.icon}>{icon}</ThemedText>}
    title={title}
    lines={2}
    subtitle={summary ?? undefined}
    onPress={() => openPath('/my/help/doc-detail', { slug })}
  />
);

const styles = StyleSheet.create({ icon: { fontSize: 20, lineHeight: 28 } });
