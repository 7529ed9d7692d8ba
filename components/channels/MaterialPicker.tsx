/*
 * Lets one pick contents for an episode in a bottom sheet. The outer component loads contents and
 * folders while the sheet is visible and keeps the search text; the inner one keeps the tab, the
 * folder and the format. Each render narrows the list in steps: first by tab or folder, then by
 * format and text. What is picked belongs to the parent, which is told of each press through
 * onToggle.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { FormatMark } from '@/components/library/LeadingMark';
import {
  BottomSheet,
  Button,
  ChipRow,
  IconButton,
  ListRow,
  Loaded,
  SearchField,
  TabRow,
  ThemedText,
} from '@/components/ui';
import type { ContentItem, StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import {
  buildFormatChips,
  contentTitle,
  findMaterial,
  formatKeyOf,
  recentFirst,
} from '@/lib/channels/material';
import { getFormatLabel, resolvedFormatKey } from '@/lib/library/formats';
import { getContentIconPreviewUri } from '@/lib/library/titles';
import { allContents } from '@/lib/library/use-library';
import { useLoad } from '@/lib/load';

/**
 * Kept as const, because the type of the tab state is derived from these values.
 */
const TABS = [
  { value: 'recent', label: '最近' },
  { value: 'all', label: '全部 / 文件夹' },
] as const;
/**
 * Stands for no narrowing by format. It is turned into an empty string before the search.
 */
const ALL = 'all';

type Props = {
  visible: boolean;
  onClose: () => void;
  picked: ContentItem[];
  onToggle: (content: ContentItem) => void;
};

/** Finds what is to go into an episode: the latest, by folder, by kind or by name. */
export function MaterialPicker({ visible, onClose, picked, onToggle }: Props) {
  // While the sheet is hidden both loads get false in place of their parameters.
  const contents = useLoad(allContents, visible && {});
  // Only the contents hold up the list. Until the folders arrive, or if they fail, an empty list
  // is passed on in their place.
  const folders = useLoad(studyApi.listFolders, visible && { all: true });
  // Held here and not in Material, which is mounted only inside the loaded sheet.
  const [typed, type] = useState('');
  return (
    <BottomSheet
      visible={visible}
      title="选择资料"
      onClose={onClose}
      foot={<Button title={picked.length ? `完成（已选 ${picked.length}）` : '完成'} onPress={onClose} />}
    >
      <Loaded load={contents}>
        {(all) => (
          <Material
            all={all}
            folders={folders.data ?? []}
            picked={picked}
            onToggle={onToggle}
            typed={typed}
            type={type}
          />
        )}
      </Loaded>
    </BottomSheet>
  );
}

/**
 * Picked and onToggle are passed straight through from the sheet's own props.
 */
type MaterialProps = Pick<Props, 'picked' | 'onToggle'> & {
  all: ContentItem[];
  folders: StudyFolder[];
  /** What is looked for, also when the sheet is opened again. */
  typed: string;
  type: (typed: string) => void;
};

function Material({ all, folders, picked, onToggle, typed, type }: MaterialProps) {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('recent');
  // Null is the top level, above all folders.
  const [folderId, setFolderId] = useState<number | null>(null);
  const [chosen, choose] = useState(ALL);
  // Undefined at the top level, and also if the folder isn't in the list. The way back then leads
  // to the top, and the title falls back to a general one.
  const folder = folders.find(({ id }) => id === folderId);
  // The recent tab draws on all contents whatever their folder. The other shows just those lying
  // directly in the open folder, so a search there doesn't reach into subfolders. A missing
  // folder_id counts as null, the top level.
  const here =
    tab === 'recent' ? recentFirst(all) : all.filter((one) => (one.folder_id ?? null) === folderId);
  // The direct subfolders, matched in the same way by their parent. Neither the text nor the
  // format narrows them.
  const inside = tab === 'all' ? folders.filter(({ parent_id }) => (parent_id ?? null) === folderId) : [];
  // Built before the search is applied, so the chips don't come and go while one types.
  const chips = buildFormatChips(here);
  // A chosen format that has no chip here counts as ALL. Otherwise the list could be empty with no
  // chip showing why.
  const format = chips.some(({ value }) => value === chosen) ? chosen : ALL;
  const found = findMaterial(here, format === ALL ? '' : format, typed);
  // Changing folder drops the chosen format but keeps the search text, which then applies to the
  // new place.
  const enter = (id: number | null) => {
    setFolderId(id);
    choose(ALL);
  };
  // The subfolders are the header of the list, so they scroll along with the contents. The hint
  // for an empty list trims the text first: typing only spaces doesn't count as a search.
  return (
    <View style={styles.page}>
      <TabRow
        options={TABS}
        value={tab}
        onChange={(next) => {
          setTab(next);
          // Going to the recent tab also leaves the folder, so the folder tab begins at the top
          // next time. In both cases the format is reset.
          enter(next === 'recent' ? null : folderId);
        }}
      />
      <View style={styles.head}>
        <SearchField placeholder="搜索标题或 ID" value={typed} onChange={type} />
        {tab === 'all' && folderId ? (
          <View style={styles.crumb}>
            <IconButton icon="chevron-back" label="上一级" onPress={() => enter(folder?.parent_id ?? null)} />
            <ThemedText numberOfLines={1} style={styles.crumbText}>
              {folder?.title || '当前文件夹'}
            </ThemedText>
          </View>
        ) : null}
        {chips.length > 1 ? <ChipRow inset={16} options={chips} value={format} onChange={choose} /> : null}
      </View>
      <FlatList
        data={found}
        keyExtractor={({ id }) => String(id)}
        keyboardShouldPersistTaps="handled"
        ListHeaderComponent={
          <View>
            {inside.map(({ id, title, contents_count, children_count }) => (
              <ListRow
                key={id}
                left={<FormatMark format="folder" />}
                title={title || `文件夹 #${id}`}
                subtitle={`${contents_count ?? 0} 个文件 · ${children_count ?? 0} 个子文件夹`}
                onPress={() => enter(id)}
              />
            ))}
          </View>
        }
        ListEmptyComponent={
          <ThemedText type="hint" style={styles.empty}>
            {typed.trim() || format !== ALL
              ? '没有匹配的资料，换个关键词或筛选试试'
              : '暂无资料，请先在云盘上传'}
          </ThemedText>
        }
        renderItem={({ item }) => (
          <ListRow
            left={<FormatMark format={resolvedFormatKey(item)} previewUri={getContentIconPreviewUri(item)} />}
            title={contentTitle(item)}
            subtitle={[getFormatLabel(formatKeyOf(item)), item.formatted_size, item.formatted_date]
              .filter(Boolean)
              .join(' · ')}
            end={picked.some(({ id }) => id === item.id) ? 'checkmark-circle' : 'ellipse-outline'}
            onPress={() => onToggle(item)}
          />
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // As high as a long list, so that the sheet doesn't jump while one types.
  page: { height: 560, maxHeight: '100%' },
  head: { gap: 10, paddingHorizontal: 16, paddingVertical: 10 },
  crumb: { flexDirection: 'row', alignItems: 'center', marginLeft: -12 },
  crumbText: { flex: 1, fontSize: 15, fontWeight: '600' },
  empty: { padding: 40, textAlign: 'center' },
});
