/*
 * Lays out a folder as one FlatList: the card, the hint and the heading form its header, the rows
 * its items, the action buttons its footer. Whether a row has a formatKey decides both its key and
 * the component that draws it. The component keeps no state of its own; taps and deletions go to
 * the callbacks it was given.
 */
import type { ReactElement } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { Button, type IconName, ThemedText } from '@/components/ui';
import type { FolderPublicSwitch } from '@/lib/library/use-public-switch';
import { FolderCard, type FolderPreviewSummary } from './FolderCard';
import { ChildRow, ContentRow, type FolderChildRow, type FolderContentRow } from './FolderRow';
import { HintBanner } from './HintBanner';

type FolderPreviewAction = { label: string; onPress: () => void; loading?: boolean; disabled?: boolean };

type Props = {
  /** Its owner's own view, or that of whoever was sent its token. */
  mode: 'owner' | 'shared';
  folder: FolderPreviewSummary;
  /**
   * Drawn before the contents, in the order given; nothing is sorted here.
   */
  childrenRows: FolderChildRow[];
  contentRows: FolderContentRow[];
  hintIconName: IconName;
  hintText: string;
  publicSwitch?: FolderPublicSwitch;
  /** Stands beside the heading of the list. */
  contentsSectionAction?: FolderPreviewAction;
  /** Stand below the list, where the screen has no buttons of its own. */
  primaryAction?: FolderPreviewAction;
  /**
   * Appears only together with primaryAction, below it and in the soft style.
   */
  secondaryAction?: FolderPreviewAction;
  /** Stands in place of the rows while there are none. */
  empty?: ReactElement;
  onOpenChild: (row: FolderChildRow) => void;
  /**
   * Called only for unlocked rows, since ContentRow gives a locked one no press handler.
   */
  onOpenContent: (row: FolderContentRow) => void;
  /** Without it nothing can be taken out. */
  onDeleteContent?: (row: FolderContentRow) => Promise<unknown>;
};

/** A folder as a card, and under it what it holds: one long list. */
export function FolderKnowledgePreview({
  mode,
  folder,
  childrenRows,
  contentRows,
  hintIconName,
  hintText,
  publicSwitch,
  contentsSectionAction,
  primaryAction,
  secondaryAction,
  empty,
  onOpenChild,
  onOpenContent,
  onDeleteContent,
}: Props) {
  // A subfolder and a content may bear the same id: 5 becomes folder-5 for one and content-5 for
  // the other, which keeps the keys distinct. FolderChildRow must not gain a formatKey, or its
  // rows would be drawn as contents.
  const rows = [...childrenRows, ...contentRows];
  // The heading 目录 is left out when there are no rows, unless an action has to stand beside it.
  return (
    <FlatList
      data={rows}
      keyExtractor={(row) => `${'formatKey' in row ? 'content' : 'folder'}-${row.id}`}
      windowSize={7}
      contentContainerStyle={styles.list}
      ListHeaderComponent={
        <View style={styles.head}>
          <FolderCard isOwn={mode === 'owner'} folder={folder} publicSwitch={publicSwitch} />
          <HintBanner icon={hintIconName} text={hintText} />
          {rows.length || contentsSectionAction ? (
            <View style={styles.section}>
              <ThemedText type="heading">目录</ThemedText>
              {contentsSectionAction ? (
                <Button
                  small
                  title={contentsSectionAction.label}
                  busy={contentsSectionAction.loading}
                  onPress={contentsSectionAction.onPress}
                />
              ) : null}
            </View>
          ) : null}
        </View>
      }
      ListEmptyComponent={empty}
      ListFooterComponent={
        primaryAction ? (
          <View style={styles.actions}>
            <ActionButton {...primaryAction} />
            {secondaryAction ? <ActionButton kind="soft" {...secondaryAction} /> : null}
          </View>
        ) : null
      }
      renderItem={({ item }) =>
        'formatKey' in item ? (
          <ContentRow row={item} onOpen={onOpenContent} onDelete={onDeleteContent} />
        ) : (
          <ChildRow row={item} onOpen={onOpenChild} />
        )
      }
    />
  );
}

/**
 * Renames label and loading to the title and busy that Button takes; onPress, disabled and kind
 * pass through as they are.
 */
const ActionButton = ({ label, loading, ...action }: FolderPreviewAction & { kind?: 'soft' }) => (
  <Button title={label} busy={loading} {...action} />
);

/**
 * The wide padding at the bottom lets the last row or button scroll clear of the screen's lower
 * edge.
 */
const styles = StyleSheet.create({
  list: { padding: 16, paddingBottom: 96 },
  head: { gap: 12, marginBottom: 8 },
  section: {
    minHeight: 34,
    marginTop: 4,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  actions: { gap: 10, marginTop: 12 },
});
