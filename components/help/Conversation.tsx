import { StyleSheet, View } from 'react-native';
import { AssistantAvatar } from '@/components/chat/AssistantAvatar';
import { Button, MarkdownText, Spinner, TextField, ThemedText } from '@/components/ui';
import type { Assistant } from '@/lib/help/use-assistant';
import { usePalette } from '@/lib/theme/use-theme';

/** What was said so far. */
export function Conversation({ assistant: { agent, messages, isAnswering } }: { assistant: Assistant }) {
  const { softBackground, cardBackground, text } = usePalette();
  return (
    <View style={styles.talk}>
      {messages.map(({ role, content }, place) =>
        role === 'user' ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: what was said keeps its place.
          <View key={place} style={[styles.bubble, styles.own, { backgroundColor: softBackground }]}>
            <ThemedText style={styles.text}>{content}</ThemedText>
          </View>
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: what was said keeps its place.
          <View key={place} style={styles.answer}>
            <View style={styles.speaker}>
              {agent?.avatar_url ? (
                <AssistantAvatar url={agent.avatar_url} size={28} />
              ) : (
                <ThemedText type="hint">{agent?.emoji || '🛎️'}</ThemedText>
              )}
              <ThemedText type="hint">{agent?.name || '客服助理'}</ThemedText>
            </View>
            <View style={[styles.bubble, { backgroundColor: cardBackground }]}>
              {content ? (
                <MarkdownText baseColor={text}>{content}</MarkdownText>
              ) : isAnswering ? (
                <Spinner />
              ) : null}
            </View>
          </View>
        ),
      )}
    </View>
  );
}

const LONGEST = 2000;
type BarProps = {
  assistant: Assistant;
  placeholder: string;
  /** A press on Enter sends, in place of beginning a new line. */
  isShort?: boolean;
};

export function QuestionBar({ assistant, placeholder, isShort }: BarProps) {
  const { isAnswering, typed, type, send } = assistant;
  const submit = () => send(typed);
  return (
    <View style={styles.bar}>
      <View style={styles.field}>
        <TextField
          bare
          multiline
          label="问题"
          placeholder={placeholder}
          most={LONGEST}
          value={typed}
          onChangeText={type}
          readOnly={isAnswering}
          {...(isShort && { submitBehavior: 'submit', blurOnSubmit: true, onSubmitEditing: submit })}
          style={styles.lines}
        />
      </View>
      <Button title="发送" busy={isAnswering} disabled={!typed.trim()} onPress={submit} />
    </View>
  );
}

const styles = StyleSheet.create({
  talk: { gap: 12 },
  answer: { alignSelf: 'flex-start', maxWidth: '88%', gap: 4 },
  speaker: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  own: { alignSelf: 'flex-end', maxWidth: '88%' },
  bubble: { borderRadius: 14, paddingHorizontal: 14, paddingVertical: 10 },
  text: { fontSize: 14, lineHeight: 21 },
  bar: { flexDirection: 'row', alignItems: 'flex-end', gap: 10 },
  field: { flex: 1 },
  lines: { minHeight: 46, maxHeight: 117 },
});
