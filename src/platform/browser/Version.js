// Whether this page is the newest one. Its service may have been renewed since the player has opened it.
var Version = (() => {
  // Pages are named after what is in their scripts. A service has several processes, and another one may still have the
  // last page.
  async function isOld() {
    const answer = await fetch('.', {cache: 'no-store'}), page = await answer.text();
    const isOther = [...document.scripts].some(({src}) => !page.includes(src.split('/').pop()));
    return answer.ok && isOther && new Date(answer.headers.get('Last-Modified')) > new Date(document.lastModified);
  }
  const find = () => void isOld().catch(() => false).then(isThere => _versionFound(isThere));

  const renew = () => location.reload();
  // Its service misses a file that a loading screen waits for. A page that has just come has to wait for the service.
  const renewIfOld = () => performance.now() > 10000 && Notices.renew();

  return {find, renew, renewIfOld};
})();
