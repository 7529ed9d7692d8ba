/*
 * Lists search hits in up to three sections: tools, courses and question banks. Courses and banks
 * are reshaped into the items that MarketCard draws, after hidden ones are taken out; tools keep
 * their own shape and are drawn as app links. Sections without rows are dropped, and when none is
 * left the list shows its empty state instead. Either way there is one button that carries the
 * keyword on to the resource finder.
 */
import type { ComponentProps } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { AppLink } from '@/components/apps/AppLink';
import { Button, Card, EmptyState, ThemedText } from '@/components/ui';
import type { MarketApp } from '@/lib/api/apps';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { structureText } from '@/lib/courses/words';
import { keyOf } from '@/lib/discover/feed';
import { asBankItem, asCourseItem, type Hits } from '@/lib/discover/search';
import { useVisible } from '@/lib/hidden-content';
import { openPath } from '@/lib/navigation';
import { DiscoverCreateSection } from './CreateSection';
import { MarketCard } from './MarketCard';

/**
 * The two shapes are told apart by whether the tool key is present, so the props of MarketCard
 * must not gain one of that name.
 */
type Row = { tool: MarketApp } | ComponentProps<typeof MarketCard>;
type Section = { title: string; data: Row[] };

const MORE = '到全部公开资料里找';

/** What a search has found, or the ways to make what wasn't there. */
export function MarketHits({ hits: { courses, banks, tools }, keyword }: { hits: Hits; keyword: string }) {
  const visible = useVisible();
  // Empty sections have to go: SectionList counts a section's header as content, so one without
  // rows would show a bare heading and keep the empty state away. With no tools, no banks and two
  // courses that are both hidden, the result is an empty array. The empty structure of a bank
  // makes MarketCard leave that line out.
  const sections: Section[] = [
    { title: '工具', data: tools.map((tool) => ({ tool })) },
    {
      title: '课程',
      data: visible(courses, 'course').map((course) => ({
        item: asCourseItem(course),
        structure: structureText(course),
      })),
    },
    {
      title: '题库',
      data: visible(banks, 'question_bank').map((bank) => ({ item: asBankItem(bank), structure: '' })),
    },
  ].filter(({ data }) => data.length);
  const findMore = () => openPath('/tools/resource-finder', { q: keyword });
  // Tool keys get a prefix to set them apart from the keys that keyOf makes for cards.
  return (
    <SectionList
      sections={sections}
      keyExtractor={(row) => ('tool' in row ? `tool ${row.tool.id}` : keyOf(row.item))}
      renderSectionHeader={({ section }) => (
        <ThemedText type="heading" style={styles.title}>
          {section.title}
        </ThemedText>
      )}
      renderItem={({ item: row }) =>
        'tool' in row ? (
          <Card style={styles.tool}>
            <AppLink app={row.tool} inMarket otherwise="暂无描述" />
          </Card>
        ) : (
          <MarketCard {...row} />
        )
      }
      stickySectionHeadersEnabled={false}
      keyboardShouldPersistTaps="handled"
      ListEmptyComponent={
        <View>
          <EmptyState
            icon="search-outline"
            title="没有找到相关内容，换个词试试"
            description="这里只找公开的内容。已经加入的课程和自己的资料，在「我的 → 学习内容管理」里"
            ctaLabel={MORE}
            onCtaPress={findMore}
          />
          {IS_ANDROID_TEMP ? null : <DiscoverCreateSection kind="course" />}
        </View>
      }
      ListFooterComponent={sections.length ? <Button kind="soft" title={MORE} onPress={findMore} /> : null}
      contentContainerStyle={styles.list}
    />
  );
}

const styles = StyleSheet.create({
  list: { padding: 16 },
  title: { marginBottom: 10 },
  tool: { marginBottom: 10, padding: 12 },
});
