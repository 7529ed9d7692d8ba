import { ScrollView, StyleSheet } from 'react-native';
import { Tap, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

const HOME_QUICK_PROMPTS = ['给我推荐课程', '帮我制定学习计划', '帮我答疑'];

type Props = { disabled: boolean; onPress: (prompt: string) => void };

/** Where a conversation with the home assistant can begin. */
export function HomeWelcome({ disabled, onPress }: Props) {
  const { softBackground, accentText } = usePalette();
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
      <ThemedText type="title" style={styles.greeting}>
        Hi，要我帮你做些什么？
      </ThemedText>
      {HOME_QUICK_PROMPTS.map((prompt) => (
        <Tap
          key={prompt}
          busy={disabled}
          onPress={() => onPress(prompt)}
          style={[styles.prompt, { backgroundColor: softBackground }]}
        >
          <ThemedText style={[styles.words, { color: accentText }]}>{prompt}</ThemedText>
        </Tap>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, paddingHorizontal: 20, paddingTop: 48, paddingBottom: 20 },
  greeting: { marginBottom: 12 },
  prompt: { minHeight: 48, borderRadius: 24, justifyContent: 'center', paddingHorizontal: 20 },
  words: { fontSize: 15 },
});
