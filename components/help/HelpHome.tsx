import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, Icon, ListRow, Loaded, Screen, Tap, ThemedText } from '@/components/ui';
import { type HelpCategoryNode, helpApi } from '@/lib/api/help';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { type Assistant, useAssistant } from '@/lib/help/use-assistant';
import { isAwaited, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { useTint } from '@/lib/theme/use-theme';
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
      foot={
        IS_ANDROID_TEMP ? null : <QuestionBar assistant={assistant} placeholder="输入你的问题…" isShort />
      }
    >
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.page}
        onContentSizeChange={() => assistant.messages.length > 1 && scroll.current?.scrollToEnd()}
      >
        <ThemedText type="heading">核心能力一览</ThemedText>
        <Loaded load={home}>
          {({ categories_tree }) => (
            <View style={styles.categories}>
              {categories_tree.map((category, place) => (
                <CategoryCard key={category.id} category={category} place={place} />
              ))}
            </View>
          )}
        </Loaded>
        {isAwaited(home) && assistant.messages.length < 2 ? null : (
          <>
            <Card>
              <ListRow icon="search-outline" title="搜索帮助文档" onPress={() => openPath('/my/help/docs')} />
            </Card>
            {IS_ANDROID_TEMP ? null : <Asking assistant={assistant} />}
          </>
        )}
      </ScrollView>
    </Screen>
  );
}

/** What was asked, and what others begin with. */
const Asking = ({ assistant }: { assistant: Assistant }) => (
  <>
    <View>
      <ThemedText type="heading">AI 助手</ThemedText>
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
);

const COLORS = ['#4f46e5', '#0369a1', '#047857', '#b45309', '#7c3aed', '#be185d', '#0f766e', '#c2410c'];

function CategoryCard({ category, place }: { category: HelpCategoryNode; place: number }) {
  const { slug, name, description, article_count, children } = category;
  const own = COLORS[place % COLORS.length] as string;
  const { color, fill } = useTint({ color: own, fill: `${own}1f` });
  const size = children.length ? `${children.length} 个子分类` : `${article_count} 篇文章`;
  return (
    <Tap
      label={`${name}，${description || size}`}
      onPress={() => openPath('/my/help/category/[slug]', { slug, title: name })}
      style={[styles.category, { backgroundColor: fill }]}
    >
      <View style={styles.line}>
        <ThemedText style={[styles.number, { color }]}>{String(place + 1).padStart(2, '0')}</ThemedText>
        <ThemedText numberOfLines={2} style={styles.name}>
          {name}
        </ThemedText>
        <ThemedText type="hint">{article_count} 篇</ThemedText>
      </View>
      <View style={styles.line}>
        <ThemedText type="hint" style={styles.name}>
          {description || size}
        </ThemedText>
        <Icon name="chevron-forward" size={16} color={color} />
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  categories: { gap: 10 },
  category: { gap: 6, borderRadius: 14, padding: 14 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  number: { fontSize: 16, fontWeight: '800' },
  name: { flex: 1 },
  questions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
