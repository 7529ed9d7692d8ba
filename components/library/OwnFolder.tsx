/*
 * Shows a folder that the learner owns, with its subfolders and contents, and lets them open, add,
 * delete, edit, share and publish. Two loads feed it: the folder's own record, and the library
 * rows inside it. Rows are reduced to what the preview draws, and looked up again by id when one
 * is opened or deleted. Changes flow back either by putting a returned folder in place or by
 * loading again.
 */
import { router, useNavigation } from 'expo-router';
import { StyleSheet } from 'react-native';
import { Button, Loaded, Screen } from '@/components/ui';
import type { ContentItem, StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { deleteFolder } from '@/lib/library/delete-folder';
import { resolvedFormatKey } from '@/lib/library/formats';
import { openContent } from '@/lib/library/open-content';
import { getContentIconPreviewUri, getSizeLabel } from '@/lib/library/titles';
import { useAdding } from '@/lib/library/use-adding';
import { useLibrary } from '@/lib/library/use-library';
import { usePublicSwitch } from '@/lib/library/use-public-switch';
import { useLoad } from '@/lib/load';
import { goBack } from '@/lib/navigation';
import { menu } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { useUnsaved } from '@/lib/use-unsaved';
import { FolderDialog } from './FolderDialog';
import { FolderKnowledgePreview } from './FolderKnowledgePreview';
import { childRowOf, type FolderContentRow } from './FolderRow';
import { ShareFolder } from './ShareFolder';

/** One folder of the learner's own, to look through and to keep in order. */
export function OwnFolder({ id }: { id: number }) {
  const folder = useLoad(studyApi.getFolder, { folder_id: id });
  const library = useLibrary(id, null);
  // Both are fetched because they overlap: the counts come from the folder's record, the rows from
  // the library.
  const reload = () => Promise.all([folder.reload(), library.reload()]);
  // Puts a folder that is already at hand into the loaded state, with no further request. The
  // public switch and the edit dialog both hand their result over this way.
  const replace = (changed: StudyFolder) => folder.change(() => changed);
  const publicSwitch = usePublicSwitch(folder.data, replace);
  // Holds which dialog is open: 'edit' fills it with this folder, 'create' starts an empty one
  // inside it, and null closes it.
  const { changed: dialog, keep: showDialog } = useUnsaved<'edit' | 'create'>('dialog');
  const { uploading, add } = useAdding(id, reload, () => showDialog('create'));
  const navigation = useNavigation();

  // Until the library has loaded both lists are empty, so the screen can already draw the folder's
  // record around them.
  const folders = library.data?.filter((row) => row.kind === 'folder') ?? [];
  const contents = library.data?.filter((row) => row.kind === 'content') ?? [];
  // The preview's rows carry only what is drawn, so the full row is found again by id. Searching
  // among contents alone keeps a subfolder with the same number from matching.
  const rowOf = ({ id: content_id }: FolderContentRow) => contents.find((row) => row.id === content_id);

  const openRow = (row: FolderContentRow) => {
    const content = rowOf(row);
    if (content) openContent(content.data);
  };
  // The server goes first: if it refuses, the error passes to the caller and the row stays.
  // Afterwards the row is dropped locally, and the folder is loaded again for its counts without
  // being waited for.
  const deleteRow = async (row: FolderContentRow) => {
    await studyApi.deleteContent({ content_id: row.id });
    const content = rowOf(row);
    if (content) library.drop(content);
    folder.reload();
  };
  // The learner may have moved on while the deletion ran. Going back only while this screen is
  // focused avoids closing another one, and a falsy answer from deleteFolder leaves them here.
  const deleting = useBusy(async (deleted: StudyFolder) => {
    if ((await deleteFolder(deleted)) && navigation.isFocused()) goBack();
  });
  // Takes the folder as an argument because the loaded data may still be undefined out here, while
  // the button below has the one that is shown.
  const manage = (managed: StudyFolder) =>
    menu('文件夹管理', [
      { label: '编辑文件夹', value: () => showDialog('edit') },
      { label: '删除文件夹', value: () => deleting.run(managed), destructive: true },
    ]);

  // Everything but the header waits for the folder. Its own counts win over the lengths of the
  // lists, even when they are 0. After an edit the saved folder is simply put in place; after a
  // new subfolder both loads run again, since the rows have changed too.
  return (
    <Screen
      title="资料库"
      right={
        <ShareFolder
          folder={folder.data}
          onShared={folder.reload}
          onEnd={() => publicSwitch.onChange(false)}
        />
      }
    >
      <Loaded whole load={folder}>
        {(shown) => (
          <>
            <FolderKnowledgePreview
              mode="owner"
              folder={{
                title: shown.title,
                description: shown.description,
                contentsCount: shown.contents_count ?? contents.length,
                childrenCount: shown.children_count ?? folders.length,
                forkCount: shown.fork_count ?? 0,
                formattedDate: shown.formatted_date,
              }}
              childrenRows={folders.map((row) => childRowOf(row.data))}
              contentRows={contents.map((row) => contentRowOf(row.data))}
              hintIconName="person-circle-outline"
              hintText="这是你的文件夹，可直接打开全部内容；公开后其他用户看到的是预览与领取页。"
              publicSwitch={publicSwitch}
              contentsSectionAction={{ label: '＋ 添加', onPress: add, loading: uploading }}
              empty={
                <Loaded load={library} empty="暂无内容">
                  {() => null}
                </Loaded>
              }
              onOpenChild={(row) =>
                router.push({ pathname: '/folder/[id]', params: { id: row.id, title: row.title } })
              }
              onOpenContent={openRow}
              onDeleteContent={deleteRow}
            />
            <Button
              icon="create-outline"
              title="编辑"
              busy={deleting.busy}
              onPress={() => manage(shown)}
              style={styles.manage}
            />
            {dialog ? (
              <FolderDialog
                folder={dialog === 'edit' ? shown : undefined}
                parent_id={id}
                onSaved={dialog === 'edit' ? replace : reload}
                onClose={() => showDialog(null)}
              />
            ) : null}
          </>
        )}
      </Loaded>
    </Screen>
  );
}

/**
 * Empty strings count as missing here: a content without a file name shows its title, and one with
 * neither shows "未命名". Without a description its size label takes that place.
 */
const contentRowOf = (content: ContentItem): FolderContentRow => ({
  id: content.id,
  title: content.original_filename || content.title || '未命名',
  description: content.description || getSizeLabel(content),
  formatKey: resolvedFormatKey(content),
  previewUri: getContentIconPreviewUri(content),
  publishedIn: content.published_in,
});

const styles = StyleSheet.create({
  manage: { position: 'absolute', right: 16, bottom: 20, borderRadius: 23 },
});
