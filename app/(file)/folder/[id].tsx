import { useEffect } from 'react';
import { OwnFolder } from '@/components/library/OwnFolder';
import { EmptyState, Screen, SignedIn } from '@/components/ui';
import { logger } from '@/lib/logger';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function FolderDetailScreen() {
  const id = useIdParam('id');
  const title = useTextParam('title') || '文件夹';
  useEffect(() => logger.info('[FolderRoute] 进入自己的文件夹页 folder/[id]', id, title), [id, title]);
  return (
    <SignedIn title="资料库">
      {id ? (
        <OwnFolder key={id} id={id} />
      ) : (
        <Screen title="资料库">
          <EmptyState title="文件夹不存在或无权访问" />
        </Screen>
      )}
    </SignedIn>
  );
}
