/** The look of the program: the same colours, measures and typeface as its page. */
export const FRAME_STYLE = `
@font-face {
  font-family: 'IBM Plex Sans Variable';
  font-weight: 100 700;
  font-stretch: 75% 100%;
  src: url(/latin.woff2) format('woff2-variations');
}
@font-face {
  font-family: 'IBM Plex Sans Variable';
  font-weight: 100 700;
  font-stretch: 75% 100%;
  src: url(/latin-ext.woff2) format('woff2-variations');
  unicode-range: U+0100-02BA, U+1E00-1E9F, U+20A0-20C0;
}

:root {
  color-scheme: light dark;
  --ground: light-dark(#edf1ef, #0c1210);
  --paper: light-dark(#fff, #141b18);
  --sunk: light-dark(#f5f8f6, #1a221f);
  --hover: light-dark(#eff4f1, #1f2925);
  --raised: light-dark(#fff, #1f2825);
  --scrim: light-dark(rgb(13 27 21 / 0.42), rgb(3 8 6 / 0.62));
  --text: light-dark(#16211d, #e3eae6);
  --text-2: light-dark(#46534e, #aeb9b3);
  --text-3: light-dark(#5f6c67, #8f9b95);
  --line: light-dark(#dde3e0, #26302c);
  --line-2: light-dark(#b9c3be, #3b4843);
  --line-3: light-dark(#85918b, #6b7872);
  --accent-soft: light-dark(#e2f4eb, #17352a);
  --fill: light-dark(#11644c, #1d7a5b);
  --fill-hover: light-dark(#0c4f3b, #16684d);
  --focus: light-dark(#1b7fb8, #6bb9ea);
  --warning: light-dark(#80530f, #e3b566);
  --danger: light-dark(#aa342c, #f18f84);
  --edge: light-dark(transparent, #33403a);
}
:root[data-theme='light'] { color-scheme: light; }
:root[data-theme='dark'] { color-scheme: dark; }

* { box-sizing: border-box; }
html, body { height: 100%; margin: 0; overflow: hidden; }
body {
  display: flex; flex-direction: column; background: var(--ground); color: var(--text);
  font: 400 13px/1.5 'IBM Plex Sans Variable', 'Segoe UI', system-ui, sans-serif;
  -webkit-font-smoothing: antialiased; user-select: none; cursor: default;
}
#page { flex: 1; width: 100%; min-height: 0; border: 0; }
:focus { outline: none; }
:focus-visible { outline: 2px solid var(--focus); outline-offset: 1px; }

[role='menubar'] { display: flex; flex: none; height: 28px; padding: 2px 6px; border-bottom: 1px solid var(--line-2); }
[role='menubar']:empty { display: none; }
.title { padding: 0 10px; border-radius: 5px; color: var(--text-2); line-height: 23px; }
.title:is(:hover, :focus, [aria-expanded='true']) { outline: none; background: var(--line); color: var(--text); }

.menu {
  position: fixed; inset: auto; min-width: 220px; margin: 0; padding: 4px; border: 0; border-radius: 9px;
  background: var(--raised); color: var(--text); outline: none;
  box-shadow: 0 0 0 1px var(--edge), 0 1px 2px rgb(13 27 21 / 0.08), 0 6px 20px rgb(13 27 21 / 0.22);
}
.menu > div { display: flex; align-items: center; gap: 28px; min-height: 28px; padding: 3px 10px; border-radius: 5px; white-space: nowrap; }
.menu > div:focus { outline: none; background: var(--accent-soft); }
.menu > [aria-disabled='true'] { color: var(--text-3); }
.menu small { margin-left: auto; color: var(--text-3); font-size: 12px; }
.menu hr { height: 1px; margin: 4px 10px; border: 0; background: var(--line); }

dialog {
  flex-direction: column; gap: 12px; width: min(100% - 40px, 420px); max-width: none; padding: 20px; border: 0; border-radius: 9px;
  background: var(--raised); color: var(--text); user-select: none;
  box-shadow: 0 0 0 1px var(--edge), 0 2px 6px rgb(13 27 21 / 0.1), 0 20px 56px rgb(13 27 21 / 0.26);
}
dialog[open] { display: flex; }
dialog::backdrop { background: var(--scrim); }
h2 { margin: 0; font-size: 15px; font-weight: 600; line-height: 1.3; }
p { margin: 0; overflow-wrap: anywhere; white-space: pre-line; user-select: text; }
.detail { max-height: 40vh; overflow: auto; color: var(--text-2); }
.warning h2 { color: var(--warning); }
.error h2 { color: var(--danger); }

footer { display: flex; flex-wrap: wrap; align-items: center; justify-content: flex-end; gap: 8px; padding-top: 4px; }
button {
  height: 30px; padding: 0 12px; border: 1px solid var(--line-2); border-radius: 5px; background: var(--paper); color: inherit;
  font: inherit; font-weight: 500; white-space: nowrap;
}
footer button { max-width: 100%; height: auto; min-height: 30px; padding-block: 4px; overflow-wrap: anywhere; white-space: normal; }
button:hover { border-color: var(--line-3); background: var(--hover); }
button.primary { border-color: transparent; background: var(--fill); color: #fff; }
button.primary:hover { background: var(--fill-hover); }
button:disabled { border-color: var(--line); background: var(--sunk); color: var(--text-3); }
input { width: 100%; height: 30px; padding: 0 8px; border: 1px solid var(--line-3); border-radius: 5px; background: var(--paper); color: inherit; font: inherit; }

.picker { width: min(100% - 40px, 720px); }
.address { display: flex; gap: 8px; }
.up { width: 30px; padding: 0; }
.folders { display: grid; grid-template-columns: 150px minmax(0, 1fr); height: min(340px, 100vh - 250px); border-block: 1px solid var(--line-2); }
.places { display: flex; flex-direction: column; gap: 2px; padding: 6px 8px 6px 0; overflow: auto; border-right: 1px solid var(--line); }
.places button { flex: none; height: 28px; padding: 0 8px; overflow: hidden; border: 0; background: none; font-weight: 400; text-align: left; text-overflow: ellipsis; }
.places button:hover { background: var(--hover); }
.entries { padding: 6px 0 6px 8px; overflow: auto; scrollbar-color: var(--line-2) transparent; }
.entries > div { display: flex; align-items: center; gap: 8px; height: 28px; padding: 0 8px; border-radius: 5px; }
.entries > div:hover { background: var(--hover); }
.entries > div[aria-selected='true'] { background: var(--accent-soft); }
.entries > div:focus-visible { outline-offset: -2px; }
.entries span { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
.entries small { flex: none; margin-left: auto; color: var(--text-3); font-size: 12px; font-stretch: 88%; }
.entries > div::before { flex: none; width: 14px; height: 14px; background: var(--text-3); content: ''; mask: var(--sign) center / contain no-repeat; }
.folder { --sign: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23000' stroke-width='2' stroke-linejoin='round'%3E%3Cpath d='M3 6h6l2 2.5h10V19H3z'/%3E%3C/svg%3E"); }
.file { --sign: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23000' stroke-width='2' stroke-linejoin='round'%3E%3Cpath d='M6 3h8l4 4v14H6zM14 3v4h4'/%3E%3C/svg%3E"); }
.naming input { height: 24px; }
.note { margin-right: auto; color: var(--text-3); }

/* A box that has a window of its own fills it */
.alone dialog { inset: 0; width: 100%; height: 100%; max-height: none; border-radius: 0; box-shadow: none; }
.alone .detail { flex: none; max-height: none; }
.alone footer { margin-top: auto; }
.alone .folders { flex: 1; }
`
