/*
 * Shows the whole library, one folder of it, or a picker of sources, as the route's parameters
 * decide. useLibrary loads the rows, the picker filters them, and LibraryList draws them by the
 * view and filters in shown, which this page owns. A tap goes through open, which picks, opens or
 * navigates by the row's kind. Adding is offered at the root, sharing inside a folder once it has
 * loaded; the picker offers neither.
 */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import {
  HeaderButton,
  Icon,
  IconButton,
  type IconName,
  Loaded,
  Screen,
  Settled,
  TabRow,
  Tap,
} from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { useUndisturbed } from '@/lib/generation/use-undisturbed';
import { useInnerSteps } from '@/lib/inner-steps';
import { FORMATS } from '@/lib/library/formats';
import { GUIDE_TITLE, offerGuide } from '@/lib/library/guide';
import { openContent } from '@/lib/library/open-content';
import { KIND_TABS, type Shown, shownFirst } from '@/lib/library/opening';
import type { LibraryRow } from '@/lib/library/rows';
import { isSelectableSourceDocument, pickSource, selectionOf } from '@/lib/library/source-selection';
import { useAdding } from '@/lib/library/use-adding';
import { useLibrary } from '@/lib/library/use-library';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { alert, alertError } from '@/lib/platform/dialog';
import { shareText } from '@/lib/platform/share-text';
import { useIdParam, useTextParam } from '@/lib/route-params';
import type { Screen as Path } from '@/lib/screens';
import { useUnsaved } from '@/lib/use-unsaved';
import { ACCENT } from './accent';
import { FolderDialog } from './FolderDialog';
import { LibraryList } from './LibraryList';
import { PublicCard } from './PublicCard';

/**
 * satisfies checks each value as a known path and still keeps the exact keys, so under strict
 * checking open can look up only kinds that have a page here.
 */
const PAGES = {
  folder: FORMATS.folder.viewer.path,
  course: FORMATS.course.viewer.path,
  bank: '/question-bank/[id]',
  channel: '/channel/[id]',
} satisfies Record<string, Path>;
const NO_CONTENTS = '上传资料、AI 生成或加入课程/题库后会显示在此，文件夹也会出现在本列表（“全部类型”下）';
const NO_SOURCES = '仅显示 PDF、Word、Markdown、TXT、PPT、图片等原始资料（不含闪卡、题库等生成内容）';
/**
 * No filter at all. Folders and the picker start from it, and the view after an upload is built on
 * it.
 */
const EVERYTHING: Shown = { view: 'all', kind: 'all', format: 'all', time: 'all' };

/** The learner's library, or one folder of it; with `selectMode` the picker of a source to make things from. */
export function Library(opening: { tab: string; kind: string }) {
  const selectMode = useTextParam('selectMode');
  const selection = selectionOf(selectMode);
  useUndisturbed(Boolean(selection));
  const source_type = useTextParam('source_type');
  const folderId = useIdParam('folderId');
  const folderTitle = useTextParam('folderTitle').trim();
  // Tabs, sorting and the add button belong to the plain top list; the picker goes without them
  // even at the top.
  const atRoot = !folderId && !selection;
  // The initialiser runs on the first render only. A later change of folderId leaves shown as it
  // was, which is why openFolder resets it by hand.
  const [shown, show] = useState(() => (atRoot ? shownFirst({ ...opening, source_type }) : EVERYTHING));
  // Inside a folder or the picker there is no tab to follow, so null is passed in place of a kind.
  const library = useLibrary(folderId, atRoot ? shown.kind : null);
  // Without a folder this passes false instead of parameters, as there is nothing to ask for.
  const folder = useLoad(studyApi.getFolder, folderId !== null && { folder_id: folderId });
  const opened = folder.data;
  // The contents of a deleted folder are an empty list: only the folder's own call fails.
  const list = folderId
    ? {
        data: opened && library.data,
        error: folder.error ?? library.error,
        // Both are asked again, since either may be the one that failed.
        reload: () => Promise.all([folder.reload(), library.reload()]),
      }
    : library;

  // The title from the route comes first, so the header can name the folder before it has loaded;
  // 文件夹 stands in while neither title is known.
  const title = folderId ? folderTitle || opened?.title || '文件夹' : selection ? '选择我的文件' : '内容管理';

  const steps = useInnerSteps();
  const openFolder = (id: number, name: string) => {
    const params = { folderId: String(id), folderTitle: name };
    if (folderId) {
      // From a folder within a folder, too, one step back leads to the whole list.
      router.setParams(params);
      show(EVERYTHING);
    } else steps.on({ pathname: '/files', params: { ...params, selectMode } });
  };
  // Gives both parameters as undefined, which is what they are outside a folder.
  const leaveFolder = () => steps.back(1, { folderId: undefined, folderTitle: undefined });

  useGuide(!selection, (id) => openFolder(id, GUIDE_TITLE));
  useFoundNotice(library.data);

  const open = (row: LibraryRow) => {
    if (row.kind === 'content') return selection ? pickSource(selection, row.data) : openContent(row.data);
    // openFolder keeps selectMode in the route. The openPath below passes only id and title, so
    // going that way would end the picking.
    if (row.kind === 'folder' && selection) return openFolder(row.id, row.data.title);
    openPath(PAGES[row.kind], { id: row.id, title: row.kind === 'folder' ? row.data.title : undefined });
  };

  // Drops just the contents that can't serve as a source. Folders stay, so that the learner can go
  // into them and look further.
  const rows = (all: LibraryRow[]) =>
    selection
      ? all.filter((row) => row.kind !== 'content' || isSelectableSourceDocument(row.data, selection))
      : all;

  // The list's key is made of folder and kind, so switching either mounts a fresh list that starts
  // at the top, while a change of view, format or time keeps the mounted one.
  return (
    <Screen
      title={title}
      color="#f8fafc"
      onBack={folderId && !steps.beneath ? leaveFolder : undefined}
      right={
        opened && !selection ? (
          <IconButton icon="share-social-outline" label="分享" onPress={() => shareFolder(opened)} />
        ) : atRoot && library.data ? (
          <AddToLibrary
            onUploaded={() => {
              // Where the learner is, with nothing that would hide it; among all things it stands right below the folders.
              show({ ...EVERYTHING, ...(shown.view === 'all' ? { kind: 'material' } : { view: 'recent' }) });
              library.reload();
            }}
          />
        ) : undefined
      }
    >
      {atRoot ? (
        <TabRow
          options={KIND_TABS}
          value={shown.kind}
          accent={ACCENT}
          onChange={(kind) => show({ ...shown, kind, format: 'all' })}
        />
      ) : null}
      <Loaded load={list}>
        {(all) => (
          <Settled shows={all.length}>
            <LibraryList
              key={`${folderId} ${shown.kind}`}
              rows={rows(all)}
              shown={shown}
              onShow={show}
              missing={library.missing}
              onReload={list.reload}
              onOpen={open}
              onRemoved={selection ? undefined : library.drop}
              canSwitch={atRoot}
              empty={selection ? NO_SOURCES : NO_CONTENTS}
              head={
                <>
                  {selection ? <SelectionBanner {...selection} /> : null}
                  {folderId ? <WayUp onPress={leaveFolder} /> : null}
                  {folderId && !selection ? (
                    <PublicCard folder={opened} onChange={(changed) => folder.change(() => changed)} />
                  ) : null}
                </>
              }
            />
          </Settled>
        )}
      </Loaded>
    </Screen>
  );
}

/**
 * isWanted and openFolder are those of the first render, as the empty dependency list keeps the
 * effect from running on later ones.
 */
function useGuide(isWanted: boolean, openFolder: (id: number) => void) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page first shows.
  useEffect(() => {
    // Handed over inside a function and not as a value, so that offerGuide can ask at a later
    // moment and learn that the page has gone meanwhile.
    let hasLeft = false;
    if (isWanted) offerGuide(openFolder, () => hasLeft);
    return () => {
      hasLeft = true;
    };
  }, []);
}

/** Who comes here for a content that was just made is told that it has arrived. */
function useFoundNotice(rows: LibraryRow[] | undefined) {
  const wanted = useIdParam('content_id');
  // Stays empty until the rows hold a content with the id from the route. The kind is compared
  // too, since a folder may bear the same number.
  const found = wanted && rows?.find(({ kind, id }) => kind === 'content' && id === wanted)?.data.title;
  // Depends on the title alone, so a reload that brings the same content back doesn't repeat the
  // alert.
  useEffect(() => {
    if (found) alert('内容已生成', `已定位到「${found}」`);
  }, [found]);
}

/**
 * Needs a public folder and a code that isn't blank. With is_public true and a share_token of two
 * spaces, trim leaves an empty code, and the learner is told to turn on the switch instead.
 */
function shareFolder({ is_public, share_token, title }: StudyFolder) {
  const code = share_token?.trim();
  if (!is_public || !code)
    return alert('提示', '请先在下方开启「公开到学习广场」，系统会生成分享口令后再使用右上角分享给好友。');
  // A failure ends in an alert here, so the button that calls this needs no catch of its own.
  return shareText(
    `分享文件夹「${title}」\n翎学口令：${code}\n朋友可在 App 内打开对应的分享预览页领取。`,
  ).catch((error) => alertError('分享失败', error));
}

/** A new folder opens, ready to be filled. */
function AddToLibrary({ onUploaded }: { onUploaded: () => void }) {
  // true means that the dialog is open, null closes it.
  const { changed: isNaming, keep: name } = useUnsaved<true>('new folder');
  // The last callback opens the dialog. FolderDialog gets no parent_id, so the folder is made at
  // the top; it calls onClose before onSaved, so the naming is over before the new folder's page
  // opens.
  const { uploading, add } = useAdding(null, onUploaded, () => name(true));
  return (
    <>
      <HeaderButton kind="soft" title="添加" busy={uploading} onPress={add} />
      {isNaming ? (
        <FolderDialog
          onSaved={({ id, title }) => openPath(PAGES.folder, { id, title })}
          onClose={() => name(null)}
        />
      ) : null}
    </>
  );
}

/**
 * Its props are spread from selection, so what is being picked for supplies both the icon and the
 * title.
 */
const SelectionBanner = ({ glyph, title }: { glyph: IconName; title: string }) => (
  <View style={styles.banner}>
    <View style={styles.circle}>
      <Icon name={glyph} size={18} color={ACCENT} />
    </View>
    <View style={styles.words}>
      <Text style={styles.bannerTitle}>{title}</Text>
      <Text style={styles.hint}>这里是云端资料库，和从手机本地上传是分开的</Text>
    </View>
  </View>
);

/**
 * Leads out through leaveFolder, as the header's back button does when steps.beneath is false.
 */
const WayUp = ({ onPress }: { onPress: () => void }) => (
  <Tap onPress={onPress} style={styles.up}>
    <Icon name="arrow-back-outline" size={16} color="#64748b" />
    <Text style={styles.hint}>返回上级</Text>
  </Tap>
);

/**
 * A radius of 17 is half of 34, which makes the ground of the icon a circle.
 */
const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: 12,
    backgroundColor: '#eef2ff',
  },
  circle: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#ffffff',
  },
  words: { flex: 1, gap: 3 },
  bannerTitle: { fontSize: 14, fontWeight: '600', color: '#0f172a' },
  hint: { fontSize: 12, color: '#475569' },
  up: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 40,
    paddingHorizontal: 12,
    borderRadius: 10,
    backgroundColor: '#f1f5f9',
  },
});
