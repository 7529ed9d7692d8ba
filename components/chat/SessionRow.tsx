import { StyleSheet } from 'react-native';
import { Tap, ThemedText } from '@/components/ui';
import type { ChatSessionRow } from '@/lib/api/chat';
import { headlineOf } from '@/lib/chat/sessions';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { session: ChatSessionRow & { isPinned?: boolean }; isCurrent?: boolean; onPress: () => void };

/** A conversation to go on with. */
export function SessionRow({ session, isCurrent, onPress }: Props) {
  const { accentText, cardBackground, softBackground } = usePalette();
  const { formatted_date, session_id, isPinned } = session;
  return (
    <Tap
      onPress={onPress}
      aria-current={isCurrent ? 'page' : undefined}
      style={[
        styles.row,
        { backgroundColor: isCurrent ? softBackground : cardBackground },
        isCurrent && { borderColor: accentText, borderWidth: StyleSheet.hairlineWidth },
      ]}
    >
      <ThemedText numberOfLines={2} style={[styles.headline, isCurrent && { color: accentText }]}>
        {headlineOf(session)}
      </ThemedText>
      <ThemedText type="hint" numberOfLines={1}>
        {isPinned ? '置顶 · ' : ''}
        {formatted_date?.trim() || `#${session_id}`}
      </ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { gap: 4, borderRadius: 12, padding: 12 },
  headline: { fontSize: 15, lineHeight: 21 },
});
