import { useState } from 'react';
import { ConnectNetdisk } from '@/components/netdisk/ConnectNetdisk';
import { NetdiskFiles } from '@/components/netdisk/NetdiskFiles';
import { EmptyState, IconButton, Loaded, MenuSheet, Screen, SignedIn } from '@/components/ui';
import { cloudDriveApi } from '@/lib/api/cloud-drive';
import { useInnerSteps } from '@/lib/inner-steps';
import { forgetLoaded, useLoad } from '@/lib/load';
import { joinPath, splitPath } from '@/lib/netdisk/entries';
import { alertError, confirm } from '@/lib/platform/dialog';
import { useIdParam, useTextParam } from '@/lib/route-params';

const TITLE = '从百度网盘导入';
const RED = '#e64545';

export default function BaiduNetdiskScreen() {
  return (
    <SignedIn title={TITLE}>
      <Netdisk />
    </SignedIn>
  );
}

function Netdisk() {
  const target = { folder_id: useIdParam('folder_id'), tab: useTextParam('target_tab') };
  const path = useTextParam('dir') || '/';
  const steps = useInnerSteps();
  const [menuIsOpen, setMenuIsOpen] = useState(false);
  const status = useLoad(cloudDriveApi.getBaiduStatus);
  const { configured, authorized, needs_reauth } = status.data ?? {};
  const isConnected = configured === true && authorized === true && !needs_reauth;
  const files = useLoad(
    cloudDriveApi.listBaiduDirectory,
    isConnected && { dir: path, order: 'time', desc: 1, limit: 200 },
  );
  const name = status.data?.baidu_username;
  // The connection may have run out meanwhile.
  const reload = () => Promise.all([status.reload(), files.reload()]);

  function open(dir: string) {
    const further = splitPath(dir).length - splitPath(path).length;
    const { folder_id, tab: target_tab } = target;
    if (further > 0) steps.on({ pathname: '/baidu-netdisk', params: { folder_id, target_tab, dir } });
    else steps.back(-further, { dir });
  }

  async function disconnect() {
    const question = '解绑后需要重新授权才能再次使用';
    if (!(await confirm('解绑百度网盘', question, { yes: '解绑', destructive: true }))) return;
    try {
      const unbound = await cloudDriveApi.unbindBaidu();
      await status.change(() => unbound);
      forgetLoaded(cloudDriveApi.listBaiduDirectory);
      open('/');
    } catch (error) {
      alertError('解绑失败', error);
    }
  }

  return (
    <Screen
      title={TITLE}
      onBack={path === '/' || steps.beneath ? undefined : () => open(joinPath(splitPath(path).slice(0, -1)))}
      right={
        authorized ? (
          <IconButton icon="ellipsis-horizontal" label="更多" onPress={() => setMenuIsOpen(true)} />
        ) : undefined
      }
    >
      <Loaded load={status}>
        {() => {
          if (!configured)
            return (
              <EmptyState
                icon="alert-circle-outline"
                title="暂未开放"
                description="后端尚未配置百度网盘开放平台凭据，请联系管理员"
              />
            );
          if (!isConnected) return <ConnectNetdisk isExpired={needs_reauth} />;
          return (
            <NetdiskFiles
              path={path}
              files={{ ...files, data: files.data?.items, reload }}
              target={target}
              onOpen={open}
            />
          );
        }}
      </Loaded>
      <MenuSheet
        visible={menuIsOpen}
        onClose={() => setMenuIsOpen(false)}
        label="百度网盘"
        hint={name ? `已绑定：${name}` : undefined}
        rows={[
          { icon: 'refresh', title: '刷新当前目录', onPress: reload },
          { icon: 'log-out-outline', title: '解绑百度网盘', color: RED, onPress: disconnect },
        ]}
      />
    </Screen>
  );
}
