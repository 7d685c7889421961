// Marks the root element as dark when the address has `theme=dark`; any other value sets nothing.
if (new URLSearchParams(location.search).get('theme') === 'dark') document.documentElement.dataset.theme = 'dark'
