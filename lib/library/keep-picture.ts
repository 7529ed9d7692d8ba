import { fetchAddress, keepAs } from '@/lib/api/download';
import { alert, alertError } from '@/lib/platform/dialog';
import { saveFile } from '@/lib/platform/save-file';
import { shareFile } from '@/lib/platform/share-file';

/** The server says what kind of picture it is; an address may name another. */
async function fetchPicture(address: string, name: string) {
  const answer = await fetchAddress(address);
  const [, kind = 'png'] = /^image\/(\w+)/.exec(answer.headers.get('content-type') ?? '') ?? [];
  return keepAs(`${name}_${Date.now()}.${kind.replace('jpeg', 'jpg')}`, answer);
}

/** Puts a picture of the web where the learner keeps pictures, and tells them how that went. */
export async function savePicture(address: string) {
  try {
    const place = await saveFile(await fetchPicture(address, '知识图解'));
    if (place) alert('保存成功', `图片已保存到${place}`);
  } catch (error) {
    alertError('保存失败', error, '未知错误');
  }
}

export async function sharePicture(address: string) {
  try {
    const shared = await shareFile(await fetchPicture(address, 'share'));
    if (!shared) alert('分享失败', '当前设备不支持系统分享');
  } catch (error) {
    alertError('分享失败', error, '未知错误');
  }
}
