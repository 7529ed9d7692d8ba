import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, ListRow, Loaded, Screen, ThemedText } from '@/components/ui';
import { helpApi } from '@/lib/api/help';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { useAssistant } from '@/lib/help/use-assistant';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { Conversation, QuestionBar } from './Conversation';

const QUESTIONS = ['怎么创建课程？', '如何导入学习资料？'];

/** What the app can do, by subject, and an assistant to ask. */
export function HelpHome() {
  const home = useLoad(helpApi.getHome.orThrow);
  const assistant = useAssistant(
    helpApi.chatStream,
    'help',
    '你好，我是翎学助手。想知道某个功能怎么用，直接问我就好。',
  );
  const scroll = useRef<ScrollView>(null);
  return (
    <Screen
      title="帮助中心"
      foot={IS_ANDROID_TEMP ? null : <QuestionBar assistant={assistant} placeholder="输入你的问题…" />}
    >
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.page}
        onContentSizeChange={() => assistant.messages.length > 1 && scroll.current?.scrollToEnd()}
      >
        <ThemedText style={styles.heading}>核心能力一览</ThemedText>
        <Loaded load={home}>
          {({ categories_tree }) => (
            <Card>
              {categories_tree.map(({ id, slug, name, icon, description, article_count }, place) => (
                <ListRow
                  key={id}
                  divided={place > 0}
                  left={<ThemedText style={styles.icon}>{icon}</ThemedText>}
                  title={name}
                  subtitle={description || `${article_count} 篇文章`}
                  right={<ThemedText type="hint">{article_count} 篇</ThemedText>}
                  onPress={() => openPath('/my/help/category/[slug]', { slug, title: name })}
                />
              ))}
            </Card>
          )}
        </Loaded>
        <Card>
          <ListRow icon="search-outline" title="搜索帮助文档" onPress={() => openPath('/my/help/docs')} />
        </Card>
        {IS_ANDROID_TEMP ? null : (
          <>
            <View>
              <ThemedText style={styles.heading}>AI 助手</ThemedText>
              <ThemedText type="hint">基于帮助文档为你解答（回答仅供参考）</ThemedText>
            </View>
            <View style={styles.questions}>
              {QUESTIONS.map((question) => (
                <Button
                  key={question}
                  small
                  kind="soft"
                  title={question}
                  disabled={assistant.isAnswering}
                  onPress={() => assistant.send(question)}
                />
              ))}
            </View>
            <Conversation assistant={assistant} />
          </>
        )}
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  heading: { fontSize: 16, fontWeight: '700' },
  icon: { fontSize: 20, lineHeight: 28 },
  questions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
