// What the game runs on.
var Device = (() => {
  // API level; 0 on everything that is no Android.
  function android() {
    const [, version, part] = /Android ([0-9]+)(?:[.]([0-9]+))?/.exec(navigator.userAgent) || [];
    const levels = {'5.0': 21, '5.1': 22, '6.0': 23, '7.0': 24, '7.1': 25, '8.0': 26, '8.1': 27, '9.0': 28, '10.0': 29};
    return version ? levels[version + '.' + (part || 0)] || 30 : 0;
  }
  // Whether a graphics card draws the picture. Its name is hidden from pages, but for this way.
  function hasCard() {
    const more = GLctx.getExtension('WEBGL_debug_renderer_info');
    return !more || !/SwiftShader|llvmpipe|softpipe|Basic Render/.test(GLctx.getParameter(more.UNMASKED_RENDERER_WEBGL));
  }

  return {android, hasCard};
})();
