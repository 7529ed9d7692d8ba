import type { DownloadedFile } from './api/download';
import { logger } from './logger';
import { alert, alertError } from './platform/dialog';
import { saveFile } from './platform/save-file';
import { shareFile } from './platform/share-file';

type Options = {
  mode?: 'save' | 'share';
  /** Heads the sheet that shares. */
  dialogTitle?: string;
  /** Takes the place of the notice when there is no file to be had. */
  onError?: (error: unknown) => void;
};

/** Fetches a file, then keeps it or hands it on. Like the two below, it tells the learner how that went. */
export async function runDownloadAndShare(
  download: () => Promise<DownloadedFile>,
  { mode, dialogTitle, onError }: Options = {},
) {
  let file: DownloadedFile;
  try {
    file = await download();
  } catch (error) {
    logger.error('[下载] 失败:', error);
    if (onError) onError(error);
    else alertError('下载失败', error, '请稍后再试');
    return false;
  }
  return mode === 'share' ? shareDownloadedFile(file, { dialogTitle }) : saveDownloadedFile(file);
}

export async function saveDownloadedFile(file: DownloadedFile) {
  try {
    const place = await saveFile(file);
    if (place) alert('保存成功', `已保存 ${file.filename} 到${place}`);
    return place !== null;
  } catch (error) {
    logger.error('[下载] 保存到设备失败:', error);
    alertError('保存失败', error, '未知错误');
    return false;
  }
}

export async function shareDownloadedFile(
  file: DownloadedFile,
  { dialogTitle }: Pick<Options, 'dialogTitle'> = {},
) {
  try {
    const shared = await shareFile(file, dialogTitle);
    if (!shared) alert('无法分享', '当前设备未启用文件分享能力，可以在"文件"应用中查看下载结果。');
    return shared;
  } catch (error) {
    logger.error('[下载] 分享失败:', error);
    alertError('分享失败', error, '未知错误');
    return false;
  }
}
