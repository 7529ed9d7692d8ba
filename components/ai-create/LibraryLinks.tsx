import { ListRow } from '@/components/ui';
import { openPath } from '@/lib/navigation';

/** The ways into the library. */
export const LibraryLinks = () => (
  <>
    <ListRow
      icon="time-outline"
      title="最近文件"
      subtitle="查看最近上传和使用过的资料"
      onPress={() => openPath('/files', { tab: 'recent' })}
    />
    <ListRow
      divided
      icon="folder-open-outline"
      title="全部资料"
      subtitle="进入完整资料库统一管理"
      onPress={() => openPath('/files', { tab: 'all' })}
    />
  </>
);
