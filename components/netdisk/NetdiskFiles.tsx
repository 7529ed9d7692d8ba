/*
 * Lists a folder of the netdisk under its breadcrumbs and lets the learner open folders or import
 * files. The path and the loaded entries come from the caller, and opening a folder only reports
 * the new path through `onOpen`. One shared state, `importing`, tells which import is under way;
 * while it is set, the rows and the button for the whole folder are disabled, so imports started
 * here run one at a time.
 */
import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { Button, Icon, ListRow, Loaded, Settled, Spinner, Tap, usePullToRefresh } from '@/components/ui';
import type { BaiduFileEntry } from '@/lib/api/cloud-drive';
import type { Load } from '@/lib/load';
import { formatTime, humanSize, joinPath, splitPath } from '@/lib/netdisk/entries';
import { importFile, importFolder, type Target } from '@/lib/netdisk/import';
import { usePalette } from '@/lib/theme/use-theme';
import { Breadcrumbs } from './Breadcrumbs';

type Props = {
  path: string;
  /**
   * Its `reload` also serves pulling the list down.
   */
  files: Load<BaiduFileEntry[]>;
  target: Target;
  onOpen: (path: string) => void;
};

/** One folder of the netdisk: folders lead on, files go into the library. */
export function NetdiskFiles({ path, files, target, onOpen }: Props) {
  const refreshControl = usePullToRefresh(files.reload);
  /** The file that is being imported, or all of the folder. */
  const [importing, setImporting] = useState<number | 'all' | null>(null);
  // Marks the work before starting it and clears the mark however it ends, so a failed import
  // doesn't leave the list disabled. A file is marked by its `fs_id`, which puts the spinner on
  // its row alone; 'all' puts it on the button.
  const busyWith = (what: number | 'all', work: () => Promise<unknown>) => {
    setImporting(what);
    work().finally(() => setImporting(null));
  };

  return (
    <>
      <Breadcrumbs path={path} onOpen={onOpen} />
      <Loaded load={files} empty="此目录为空">
        {(entries) => (
          <Settled>
            {path === '/' ? null : (
              <Button
                kind="soft"
                small
                icon="download-outline"
                title={importing === 'all' ? '导入中…' : '导入此目录（最多 20 个）'}
                busy={importing === 'all'}
                disabled={importing !== null}
                onPress={() => busyWith('all', () => importFolder(path, target))}
                style={styles.all}
              />
            )}
            <FlatList
              data={entries}
              refreshControl={refreshControl}
              keyExtractor={({ fs_id }) => String(fs_id)}
              renderItem={({ item }) => (
                <EntryRow
                  entry={item}
                  disabled={importing !== null}
                  busy={importing === item.fs_id}
                  onPress={() =>
                    item.is_dir
                      ? onOpen(joinPath([...splitPath(path), item.server_filename]))
                      : busyWith(item.fs_id, () => importFile(item, target))
                  }
                />
              )}
            />
          </Settled>
        )}
      </Loaded>
    </>
  );
}

type RowProps = { entry: BaiduFileEntry; disabled: boolean; busy: boolean; onPress: () => void };

/**
 * A folder is a plain row that can be pressed. A file is a row inside a `Tap`, which takes the
 * press, the busy state and a spoken label made of the name and the facts.
 */
function EntryRow({ entry, disabled, busy, onPress }: RowProps) {
  const { mutedIcon, primary } = usePalette();
  const { server_filename, is_dir, can_import_for_course, size, server_mtime } = entry;
  const time = formatTime(server_mtime);
  // Folders leave here, so whether something can be imported matters for files only. Without a
  // time the subtitle says 文件夹.
  if (is_dir)
    return (
      <ListRow
        icon="folder"
        iconColor="#f5b041"
        title={server_filename}
        subtitle={time || '文件夹'}
        disabled={disabled}
        onPress={onPress}
      />
    );
  // Empty parts are dropped before joining, so no separator is left dangling: a size of "2 MB", no
  // time and a file that can't be imported give "2 MB  ·  不支持".
  const facts = [humanSize(size), time, can_import_for_course ? '' : '不支持'].filter(Boolean).join('  ·  ');
  // Shown only for files that can be imported; the others have nothing at the right and can't be
  // pressed.
  const mark = busy ? <Spinner /> : <Icon name="download-outline" size={20} color={primary} />;
  return (
    <Tap
      label={`${server_filename}，${facts}`}
      disabled={disabled || !can_import_for_course}
      busy={busy}
      onPress={onPress}
    >
      <ListRow
        icon={can_import_for_course ? 'document-text-outline' : 'document-outline'}
        iconColor={can_import_for_course ? primary : mutedIcon}
        title={server_filename}
        subtitle={facts}
        right={can_import_for_course ? mark : null}
      />
    </Tap>
  );
}

const styles = StyleSheet.create({
  all: { alignSelf: 'flex-start', marginHorizontal: 16, marginBottom: 8 },
});
